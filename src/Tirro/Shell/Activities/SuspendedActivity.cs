using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Keeps the positions in songs and exercises that the learner has left for another page, such as the
/// tuner.</summary>
internal sealed class SuspendedActivity
{
    private readonly Dictionary<string, object> _positions = [];

    private static SuspendedActivity Current => Stage.GetState<SuspendedActivity>();

    /// <summary>Keeps the position on the page with this URL. Its type is up to the page.</summary>
    public static void Suspend(string url, object position) => Current._positions[url] = position;

    /// <summary>Changes the kept positions of pages whose URLs begin with a prefix.</summary>
    public static void Update<TPosition>(string urlPrefix, Func<TPosition, TPosition> change) where TPosition : class
    {
        var positions = Current._positions;
        foreach (var url in positions.Keys.Where(url => url.StartsWith(urlPrefix, StringComparison.Ordinal)).ToArray())
        {
            if (positions[url] is TPosition position)
                positions[url] = change(position);
        }
    }

    /// <summary>Drops the position on a page that has left the history.</summary>
    public static void Remove(string url) => Current._positions.Remove(url);

    public static void Clear() => Current._positions.Clear();

    /// <summary>Removes and returns the position that was kept for a page, or null. The others are dropped once the
    /// learner can't go back to any activity.</summary>
    public static TPosition? Resume<TPosition>(string url) where TPosition : class
    {
        var positions = Current._positions;
        positions.Remove(url, out var position);
        var previousPages = RouterSingleton.Bookmark.Skip(RouterSingleton.IsOutsideHistory ? 0 : 1);
        if (!previousPages.Any(static page => ActivityUrl.Parse(page).IsActivity))
            positions.Clear();
        return position as TPosition;
    }
}
