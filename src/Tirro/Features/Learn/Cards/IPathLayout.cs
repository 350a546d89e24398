namespace Tirro.Learn;

/// <summary>How the learning path is laid out, for the cards that it shows.</summary>
internal interface IPathLayout
{
    /// <summary>Whether several cards stand in a row.</summary>
    bool HasColumns { get; }
}
