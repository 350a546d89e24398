namespace Tirro.Browser;

using Orvo.Core;

/// <summary>A page whose songs can be made favourites.</summary>
public interface IFavouriteContext : IContentRenderingContext
{
    /// <summary>With the time when each song became one.</summary>
    IMutableObservable<IAssocable<string, DateTime>> Favourites { get; }
}
