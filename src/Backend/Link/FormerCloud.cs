using System.Text;
using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>Copies a user's nodes from this computer's own file to a server, at their first sign-in there.</summary>
internal sealed class FormerCloud(Cloud device)
{
    public const string FileName = "cloud.db";

    /// <summary>The file that lists the users whose nodes were copied completely.</summary>
    private const string Arrived = "came-along";

    /// <summary>The file in which earlier versions noted that they had sent everything in one call. Servers refused
    /// larger calls, so those nodes are copied again.</summary>
    private const string Sent = "taken-along";
    private const int MostSent = 4 << 20;

    private string? _coming;
    private (string? Uid, Task Done) _packing = (null, Task.CompletedTask);
    private (string Uid, List<(string Tree, string[] Path, object Value)> Pieces)? _packed;

    /// <summary>Whether nodes are still being copied. Meanwhile, this device's copy is more complete than the
    /// server's.</summary>
    public bool IsComing => _coming is not null;

    private string FilePath => Path.Combine(device.Options.DeviceFolder, FileName);

    /// <summary>Signs out the user of the local file if they were copied to a server and have signed out there.
    /// Otherwise, the next learner would continue as them when the server's address is missing.</summary>
    public static void FollowLogOut(CloudOptions options)
    {
        if (options.Place != CloudOptions.OwnPlace(options.DeviceFolder) || options.KeptServer is not { } server)
            return;
        var folder = Connection.FolderOf(options.DeviceFolder, server);
        KeptSession here = new(options.DeviceFolder);
        if (here.User is { } user && NotesIn(folder).Any(note => note.Split(' ')[0] == user.Uid)
            && !KeptSession.IsNew(folder) && new KeptSession(folder).User is null)
            here.Keep("", null);
    }

    /// <summary>Reads a user's nodes in the background before they are signed in, and fills this device's copy with
    /// them. So they needn't travel to the server and back first.</summary>
    public Task PackAsync(CloudUser user)
    {
        var uid = user.Uid;
        if (_packing.Uid != uid)
            _packing = (uid, Pack());
        return _packing.Done;

        async Task Pack()
        {
            try
            {
                if (_coming == uid || HasArrived(user) || !File.Exists(FilePath))
                    return;
                var nodes = await Task.Run(() => NodesOf(uid));
                _packed = (uid, await Task.Run(() => PiecesOf(nodes, uid)));
                if (nodes.Count > 0 && device.KeptNodes is { } kept)
                    await kept.TakeOverAsync(FilePath, nodes.Select(static node => (node.Tree, node.Path)));
            }
            catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException
                or OperationCanceledException)
            {
                Warn(error);
            }
        }
    }

    /// <summary>Sends a user's nodes to the server, which keeps those that it has already. Calls are answered in order,
    /// so later ones see them.</summary>
    public void TakeAlong(CloudUser user)
    {
        var uid = user.Uid;
        try
        {
            if (_coming == uid || HasArrived(user))
                return;
            var pieces = _packed?.Uid == uid ? _packed.Value.Pieces : PiecesOf(NodesOf(uid), uid);
            (_packed, _packing) = (null, (null, Task.CompletedTask));
            List<Task> answers =
            [
                .. from piece in pieces
                   select device.Ask(Offline.Waits, $"{piece.Tree}/add", CallData.Of(
                       ("path", NodePath.Join(piece.Path)), ("value", piece.Value))),
            ];
            _coming = uid;
            ArriveAsync(answers, user).LogErrors();
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            Warn(error);
        }
    }

    /// <summary>Whether a user's nodes were copied completely. Earlier versions have noted only the uid.</summary>
    private bool HasArrived(CloudUser user) =>
        NotesIn(device.Folder).Any(note => note == user.Uid || note == NoteOf(user));

    private static string[] NotesIn(string folder) => DeviceFile.Read(folder, Arrived)?.Split('\n') ?? [];

    /// <summary>Returns the entry for a user. It has the time of creation, since a server that was restored from an
    /// older backup creates the account again.</summary>
    private static string NoteOf(CloudUser user) => $"{user.Uid} {user.CreatedMilliseconds}";

    /// <summary>Waits for the answers, then notes that the user's nodes were copied. After an error, the next start
    /// tries again.</summary>
    private async Task ArriveAsync(List<Task> answers, CloudUser user)
    {
        try
        {
            await Task.WhenAll(answers);
            DeviceFile.Write(device.Folder, Arrived, $"{DeviceFile.Read(device.Folder, Arrived)}{NoteOf(user)}\n");
            // Update this device's copy, with which the next start would begin.
            foreach (var (tree, path) in device.KeptNodes?.All() ?? [])
                (tree == CloudCore.DefaultTree ? device.Database : device.Workflows).Refresh(path).LogErrors();
        }
        catch (Exception error) when (error is CloudException or IOException or UnauthorizedAccessException)
        {
            Warn(error);
        }
        finally
        {
            // Another user may have signed in since.
            if (_coming == user.Uid)
                _coming = null;
        }
    }

    private static void Warn(Exception error) =>
        Log.Warning("[Cloud] Not everything that was on this computer may have come along: " + error.Message);

    /// <summary>Returns all nodes of a user in the local file.</summary>
    private List<(string Tree, string[] Path, object Value)> NodesOf(string uid)
    {
        if (!File.Exists(FilePath))
            return [];
        using CloudFile file = new(FilePath);
        NodeStore nodes = new(file);
        return
        [
            .. from tree in new[] { CloudCore.DefaultTree, CloudCore.WorkflowTree }
               from node in new Access(nodes, tree).OwnedBy(uid)
               let value = nodes.Read(tree, node)
               where value is not null
               select (tree, node, value),
        ];
    }

    private List<(string Tree, string[] Path, object Value)> PiecesOf(
        List<(string Tree, string[] Path, object Value)> nodes, string uid)
    {
        var least = DeviceFile.Read(device.Folder, Sent) == uid ? MostSent : 0;
        return
        [
            .. from node in nodes
               where least == 0 || SizeOf(node.Value) >= least
               from piece in NodePieces.Of(node.Path, node.Value)
               select (node.Tree, piece.Path, piece.Value),
        ];
    }

    private static int SizeOf(object value) => Encoding.UTF8.GetByteCount(Tree.ToJson(value).ToJson());
}
