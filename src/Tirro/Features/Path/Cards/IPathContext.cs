namespace Tirro.Learning;

/// <summary>What a page with a path tells its cards.</summary>
internal interface IPathContext
{
    /// <summary>Several cards stand side by side.</summary>
    bool IsInColumns { get; }
}
