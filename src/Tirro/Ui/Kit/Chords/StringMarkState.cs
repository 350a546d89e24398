/*
 * Tells StringMark.SetState which graphic to colour; Hidden makes both transparent.
 */
namespace Tirro.UI;

public enum StringMarkState
{
    Hidden,
    Open,
    Muted,
}
