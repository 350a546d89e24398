namespace Tirro.Learning;

/// What a page with a path tells its cards.
internal interface IPathContext
{
    /// Several cards stand side by side.
    bool IsInColumns { get; }
}
