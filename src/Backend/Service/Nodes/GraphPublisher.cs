namespace Backend;

/// <summary>Publishes the workflow graphs of the content folder, so that devices can fetch and run them. Each file has
/// the name of its workflow.</summary>
internal static class GraphPublisher
{
    public const string Folder = "workflows";

    /// <summary>The path at which devices look for the graphs.</summary>
    private static readonly string[] GraphsPath = ["tov", "v1", "flows"];

    /// <summary>Takes over the graphs whose files have changed since the last start. All others keep what operators
    /// have published. A graph stays if its file can't be read or the folder is missing, since its runs would end
    /// without it.</summary>
    public static void Seed(CloudCore cloud, string folder)
    {
        if (!Directory.Exists(folder))
            return;
        var store = cloud.Store;
        store.Execute("CREATE TABLE IF NOT EXISTS graphs (id TEXT PRIMARY KEY, seed TEXT NOT NULL) WITHOUT ROWID");
        var seeds = Read(folder);
        cloud.Commit(() =>
        {
            var published = store
                .Query("SELECT id, seed FROM graphs", static row => (row.GetString(0), row.GetString(1)))
                .ToDictionary();
            List<NodeWrite> writes = [];
            foreach (var id in published.Keys.Except(seeds.Keys).Where(id => !File.Exists(PathOf(folder, id))))
            {
                store.Execute("DELETE FROM graphs WHERE id = $1", id);
                writes.Add(new([.. GraphsPath, id], null));
            }

            foreach (var (id, seed) in seeds.Except(published))
            {
                store.Execute("INSERT INTO graphs VALUES ($1, $2) ON CONFLICT (id) DO UPDATE SET seed = $2", id, seed);
                writes.Add(new([.. GraphsPath, id], Tree.FromJson(JsonNode.Parse(seed))));
            }

            return writes.Count > 0 ? cloud.Workflows.Store(writes) : null;
        });
    }

    private static string PathOf(string folder, string id) => Path.Combine(folder, id + ".json");

    private static Dictionary<string, string> Read(string folder)
    {
        Dictionary<string, string> graphs = [];
        foreach (var file in Directory.EnumerateFiles(folder, "*.json"))
        {
            try
            {
                var (id, graph) = (Path.GetFileNameWithoutExtension(file), JsonNode.Parse(File.ReadAllBytes(file)));
                NodePath.Check(id);
                // Throws for names that the database doesn't allow, so that the error is logged with the file.
                Tree.FromJson(graph);
                graphs[id] = graph.ToJson();
            }
            catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException
                or CloudException)
            {
                Log.Error($"[Cloud] The workflow \"{file}\" is left out: {error.Message}");
            }
        }

        return graphs;
    }
}
