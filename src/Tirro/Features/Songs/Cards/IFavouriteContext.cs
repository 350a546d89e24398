namespace Tirro.Browser;

using Orvo.Core;

/// A page whose songs can be made favourites.
public interface IFavouriteContext : IContentRenderingContext
{
    /// With the time when each song became one.
    IMutableObservable<IAssocable<string, DateTime>> Favourites { get; }
}
