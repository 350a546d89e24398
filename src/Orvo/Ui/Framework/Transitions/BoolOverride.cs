/*
 * A field that nobody has set holds None, the zero value.
 */
namespace Orvo.UI;

public enum BoolOverride
{
    None,
    True,
    False,
}
