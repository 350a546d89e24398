namespace Tirro.Learning;

/// <summary>The layout of a page, for the cards of the path.</summary>
internal interface IPathContext
{
    /// <summary>Whether several cards stand in a row.</summary>
    bool IsInColumns { get; }
}
