using System.Text;

namespace Backend;

/// <summary>Merges rows of another database into the table of maps. The other database may have split the same map into
/// rows at other names, so whole rows can't simply be replaced.</summary>
internal sealed class MapMerger(CloudStore store, MapTable table)
{
    /// <summary>Replaces the values that a row of another database covers. Returns whether any has changed.</summary>
    /// <param name="values">Empty if the row was removed.</param>
    /// <param name="nextName">The first name of the map's next row in the other database, at which the covered range
    /// ends; empty if there is none.</param>
    public bool Replace(string path, string values, string nextName)
    {
        var map = MapRow.MapPathOf(path);
        var isLast = nextName.Length == 0;
        var first = MapRow.FirstNameOf(path);
        var rows = table.FindBetween(map, path, isLast ? MapRow.EndOfValues(map) : MapRow.PathOf(map, nextName));
        SortedDictionary<string, object> currentValues = new(Tree.KeyOrder);
        foreach (var (name, value) in rows.SelectMany(static row => row.Values))
        {
            if (NodePath.StoredOrder.Compare(name, first) >= 0
                && (isLast || NodePath.StoredOrder.Compare(name, nextName) < 0))
            {
                currentValues[name] = value;
            }
        }

        var newValues = values.Length == 0 ? new(Tree.KeyOrder) : MapRow.Parse(Encoding.UTF8.GetBytes(values));
        if (Tree.AreEqual(currentValues, newValues))
            return false;
        table.Put(map, rows, currentValues.Keys.Union(newValues.Keys).ToDictionary(
            static name => name, name => newValues.GetValueOrDefault(name)));
        return true;
    }

    /// <summary>Removes all maps of a node except the given ones. Returns whether any was removed.</summary>
    public bool RemoveAllExcept(string tree, ReadOnlySpan<string> path, IReadOnlySet<string> maps)
    {
        var obsoleteRows = store.Query(
            $"SELECT path FROM maps WHERE {MapTable.RangeCondition}", static row => row.GetString(0),
            MapTable.RangeOf(tree, path));
        obsoleteRows.RemoveAll(row => maps.Contains(MapRow.MapPathOf(row)));
        obsoleteRows.ForEach(row => store.Execute("DELETE FROM maps WHERE path = $1", row));
        return obsoleteRows.Count > 0;
    }

    /// <summary>Removes duplicate values, after rows of the same maps were copied from several files.</summary>
    public void RemoveOverlaps()
    {
        var maps = store.Query(
            "SELECT path FROM maps WHERE instr(path, $1) > 0", static row => row.GetString(0), MapRow.PathOf("/", ""))
            .Select(MapRow.MapPathOf).Distinct();
        foreach (var map in maps.ToList())
        {
            var rows = table.FindBetween(map, map, MapRow.EndOfValues(map));
            for (var i = 0; i < rows.Count - 1; i++)
            {
                table.Put(map, [rows[i]], rows[i].Values.Keys
                    .Where(name => NodePath.StoredOrder.Compare(name, rows[i + 1].FirstName) >= 0)
                    .ToDictionary(static name => name, static object? (_) => null));
            }
        }
    }
}
