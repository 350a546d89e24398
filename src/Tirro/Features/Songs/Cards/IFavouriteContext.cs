using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>A page whose songs can be marked as favourites.</summary>
public interface IFavouriteContext : IContentRenderingContext
{
    /// <summary>The favourites, with the time at which each was added.</summary>
    IMutableObservable<IAssocable<string, DateTime>> Favourites { get; }
}
