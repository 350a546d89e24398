namespace Tirro.UI;

public enum FretBoardColorScheme
{
    /// Light strings, for a dark board.
    Tirro,
    TirroDark,
}
