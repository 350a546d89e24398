namespace Backend;

/// <summary>Fetches the changes of a node from a server, page by page. Requests several pages ahead: on a new computer
/// there may be hundreds, and without that, each would take a whole round trip.</summary>
internal sealed class ChangePageReader(Cloud cloud, string tree, string[] path)
{
    private const int MaxRequestsAhead = 32;

    private readonly string _path = NodePath.Join(path);
    private readonly Queue<Task<object?>> _requests = [];
    private int _requestsAhead = 1;

    /// <param name="node">The node, with the revision at which the last page has ended.</param>
    public async Task<CallData> ReadNextAsync(CachedNode node)
    {
        var requested = _requests.TryDequeue(out var request) ? await request : null;
        CallData page = new(requested ?? await cloud.CallAsync(OfflineRule.Wait, $"{tree}/changes", CallData.CreateMap(
            ("path", _path), ("history", node.History), ("revision", node.Revision), ("after", node.After))));
        if (page["isLast"] is not null)
            return page;
        // Most updates have few pages, so begin with few requests.
        _requestsAhead = Math.Min(2 * _requestsAhead, MaxRequestsAhead);
        while (_requests.Count < _requestsAhead)
            _requests.Enqueue(RequestNextAsync());
        return page;
    }

    /// <summary>Requests the page that follows the last one on this connection. Returns null if there is none, or if
    /// the connection was lost.</summary>
    private async Task<object?> RequestNextAsync()
    {
        try
        {
            return await cloud.CallAsync(
                OfflineRule.Fail, $"{tree}/changes", CallData.CreateMap(("path", _path), ("isNext", true)));
        }
        catch (CloudException)
        {
            return null;
        }
    }
}
