using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>Saves changes that the server has refused because the user's session had ended, for example after the
/// password was changed on another device. They are sent when the same user signs in here again.</summary>
internal sealed class ChangeArchive
{
    private readonly SqliteStore _file;

    public ChangeArchive(SqliteStore file)
    {
        _file = file;
        file.Execute("""
            CREATE TABLE IF NOT EXISTS shelf (
                number INTEGER PRIMARY KEY AUTOINCREMENT, uid TEXT NOT NULL, name TEXT NOT NULL, data TEXT NOT NULL
            )
            """);
    }

    /// <summary>Saves a refused call, if it is a change of a user who is no longer signed in. Returns false
    /// otherwise.</summary>
    public bool TryAdd(Call call, Accounts accounts)
    {
        if (!call.Name.EndsWith("/write", StringComparison.Ordinal) &&
            !call.Name.EndsWith("/merge", StringComparison.Ordinal))
        {
            return false;
        }

        var owners = Tree.Children(new CallData(call.Data)["writes"])
            .Select(static w => NodeNames.FindOwner(NodePath.Split(new CallData(w.Value).GetText("path"))))
            .Distinct().ToList();
        if (owners is not [{ } owner] || owner == accounts.CurrentUser?.Uid
            || !(call.IsOfEarlierRun || accounts.HasSignedOut(owner)))
        {
            return false;
        }

        try
        {
            _file.Write(() => _file.Execute(
                "INSERT INTO shelf (uid, name, data) VALUES ($1, $2, $3)", owner, call.Name,
                TreeWriter.ToText(call.Data)));
            return true;
        }
        catch (SqliteException error)
        {
            Log.Warning("[Cloud] A change of a signed-out user couldn't be saved, and is lost: " + error.Message);
            return false;
        }
    }

    /// <summary>Repeats a user's saved calls in order, and deletes them.</summary>
    public void Replay(string uid, Action<string, object?> ask)
    {
        try
        {
            if (_file.QueryValue("SELECT 1 FROM shelf WHERE uid = $1", uid) is null)
                return;
            _file.Write(() =>
            {
                foreach (var (name, data) in _file.Query(
                    "SELECT name, data FROM shelf WHERE uid = $1 ORDER BY number",
                    static row => (row.GetString(0), row.GetString(1)), uid))
                {
                    ask(name, Tree.FromJson(JsonNode.Parse(data)));
                }

                return _file.Execute("DELETE FROM shelf WHERE uid = $1", uid);
            });
        }
        catch (SqliteException error)
        {
            Log.Warning("[Cloud] Saved changes couldn't be sent, and wait for the next sign-in: " + error.Message);
        }
    }
}
