namespace Backend;

/// <summary>Converts between the path of a node and its URL, which consists of the database's host and the
/// path.</summary>
internal static class NodeUrl
{
    public static string Create(string host, IEnumerable<string> path) =>
        $"https://{host}/{string.Join('/', path.Select(Uri.EscapeDataString))}";

    public static (string Host, string Path) Parse(string address)
    {
        Uri uri = new(address);
        return (uri.Host, Uri.UnescapeDataString(uri.AbsolutePath));
    }

    public static CloudException CreateUnknownHostError(string address) =>
        new(CloudError.InvalidArgument, $"There is no database at \"{address}\".");
}
