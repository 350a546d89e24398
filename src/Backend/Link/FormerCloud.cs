using System.Text;
using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>The file that was this device's cloud before it came to a server. The first time that somebody uses the
/// server here, what they have achieved in the file comes along.</summary>
internal sealed class FormerCloud(Cloud device)
{
    public const string FileName = "cloud.db";

    /// <summary>Whose things have all arrived.</summary>
    private const string Arrived = "came-along";

    /// <summary>What earlier versions wrote when they had sent everything at once, which a server refused where it was
    /// more than this.</summary>
    private const string Sent = "taken-along";
    private const int MostSent = 4 << 20;

    private string? _coming;
    private (string? Uid, Task Done) _packing = (null, Task.CompletedTask);
    private (string Uid, List<(string Tree, string[] Path, object Value)> Pieces)? _packed;

    /// <summary>Not all of it has arrived yet. Meanwhile this device knows best what there is.</summary>
    public bool IsComing => _coming is not null;

    private string FilePath => Path.Combine(device.Options.DeviceFolder, FileName);

    /// <summary>Whoever was here before there was a server, and has logged out there since, has their progress there.
    /// The next learner doesn't go on as them where the server is missing: what they did would reach nobody.</summary>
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

    /// <summary>Before somebody is signed in: reads what they have here beside the device's thread, and takes it over
    /// as what this device knows of them. So nobody waits until years have gone to the server and come back.</summary>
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

    /// <summary>Nothing is written over what the server knows of them. Whatever they ask next is answered with
    /// it.</summary>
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

    /// <summary>Earlier versions noted the uid alone.</summary>
    private bool HasArrived(CloudUser user) =>
        NotesIn(device.Folder).Any(note => note == user.Uid || note == NoteOf(user));

    private static string[] NotesIn(string folder) => DeviceFile.Read(folder, Arrived)?.Split('\n') ?? [];

    /// <summary>A server that was restored from an older backup has lost the account, and makes it anew.</summary>
    private static string NoteOf(CloudUser user) => $"{user.Uid} {user.CreatedMilliseconds}";

    /// <summary>Until all of it is there, each start tries again.</summary>
    private async Task ArriveAsync(List<Task> answers, CloudUser user)
    {
        try
        {
            await Task.WhenAll(answers);
            DeviceFile.Write(device.Folder, Arrived, $"{DeviceFile.Read(device.Folder, Arrived)}{NoteOf(user)}\n");
            // Or the next start would begin with that.
            foreach (var (tree, path) in device.KeptNodes?.All() ?? [])
                (tree == CloudCore.DefaultTree ? device.Database : device.Workflows).Refresh(path).LogErrors();
        }
        catch (Exception error) when (error is CloudException or IOException or UnauthorizedAccessException)
        {
            Warn(error);
        }
        finally
        {
            // Somebody else may have signed in since.
            if (_coming == user.Uid)
                _coming = null;
        }
    }

    private static void Warn(Exception error) =>
        Log.Warning("[Cloud] Not everything that was on this computer may have come along: " + error.Message);

    /// <summary>Everything there that belongs to a user, with the name of its tree.</summary>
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
