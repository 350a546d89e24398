namespace Backend;

/// <summary>The file that was this device's cloud before it came to a server.</summary>
internal static class FormerCloud
{
    public const string FileName = "cloud.db";

    /// <summary>Everything there that belongs to a user, with the name of its tree.</summary>
    public static List<(string Tree, string[] Path, object? Value)> NodesOf(string deviceFolder, string uid)
    {
        var path = Path.Combine(deviceFolder, FileName);
        if (!File.Exists(path))
            return [];
        using CloudFile file = new(path);
        NodeStore nodes = new(file);
        return
        [
            .. from tree in new[] { CloudCore.DefaultTree, CloudCore.WorkflowTree }
               from owned in Access.OwnedBy(uid)
               from node in nodes.Find(tree, owned.Above, owned.Name)
               where Access.MayRead(nodes, tree, uid, node)
               select (tree, node, nodes.Read(tree, node)),
        ];
    }
}
