import './figures'
import './menu'
