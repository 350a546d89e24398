using System.Text.RegularExpressions;

namespace Orvo.UI;

/// <summary>Calls the first listener whose pattern matches the last part of a URL.</summary>
public sealed class MultiDelegateRouter : RouterComponent
{
    public IReadOnlyList<DelegateRoute> Dispatchers { get; init; } = [];

    public override Promise Dispatch(string uri, string file) => Promise.Resolved().Then(() =>
    {
        var found = Dispatchers.FirstOrDefault(route => Regex.IsMatch(file, route.Id))
            ?? throw new RouteNotFoundException($"No matching delegate for {uri}");
        found.OnDispatch.Raise(file);
        found.OnDispatchUrl.Raise(Url.Parse(file));
    });
}
