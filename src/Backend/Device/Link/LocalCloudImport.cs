using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>Copies a user's nodes from the cloud file on this computer to a server, at the user's first sign-in
/// there.</summary>
internal sealed class LocalCloudImport(Cloud device)
{
    /// <summary>The file that lists the users whose nodes were copied completely.</summary>
    private const string DoneFile = "came-along";

    private string? _importingUid;
    private (string? Uid, Task Done) _preparation = (null, Task.CompletedTask);
    private (string Uid, List<(string Tree, string[] Path, object Value)> Chunks)? _preparedNodes;

    /// <summary>Whether nodes are still being copied to the server. Meanwhile, this device's cache is more complete
    /// than the server.</summary>
    public bool IsRunning => _importingUid is not null;

    private string FilePath => CloudOptions.GetLocalPath(device.Options.DeviceFolder);

    /// <summary>Signs out the user of the cloud file on this computer if their nodes were copied to a server, and they
    /// have signed out there. Otherwise, the next learner would continue with their progress if the application is
    /// started without the server.</summary>
    public static void ApplySignOut(CloudOptions options)
    {
        if (options.Location != CloudOptions.GetLocalPath(options.DeviceFolder)
            || options.SavedServer is not { } server)
        {
            return;
        }

        var folder = ServerLink.GetServerFolder(options.DeviceFolder, server);
        SavedSession localSession = new(options.DeviceFolder);
        if (localSession.User is { } user && HasDoneNote(folder, user.Uid)
            && !SavedSession.HasNeverSignedIn(folder) && new SavedSession(folder).User is null)
        {
            localSession.Save("", null);
        }
    }

    /// <summary>Reads a user's nodes in the background before they are signed in, and fills this device's cache with
    /// them, so that they needn't be fetched from the server.</summary>
    public Task PrepareAsync(CloudUser user)
    {
        var uid = user.Uid;
        if (_preparation.Uid != uid)
            _preparation = (uid, LoadAsync());
        return _preparation.Done;

        async Task LoadAsync()
        {
            try
            {
                if (_importingUid == uid || IsDone(user) || !File.Exists(FilePath))
                    return;
                var nodes = await Task.Run(() => NodesOf(uid));
                _preparedNodes = (uid, await Task.Run(() => GetChunks(nodes)));
                if (nodes.Count > 0 && device.NodeCache is { } cache)
                    await cache.CopyFromAsync(FilePath, nodes.Select(static node => (node.Tree, node.Path)));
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
    public void Import(CloudUser user)
    {
        var uid = user.Uid;
        try
        {
            if (_importingUid == uid || IsDone(user))
                return;
            var chunks = _preparedNodes?.Uid == uid ? _preparedNodes.Value.Chunks : GetChunks(NodesOf(uid));
            (_preparedNodes, _preparation) = (null, (null, Task.CompletedTask));
            List<Task> answers =
            [
                .. from chunk in chunks
                   select device.CallAsync(OfflineRule.Wait, $"{chunk.Tree}/add", CallData.CreateMap(
                       ("path", NodePath.Join(chunk.Path)), ("value", chunk.Value))),
            ];
            _importingUid = uid;
            FinishAsync(answers, user).LogErrors();
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            Warn(error);
        }
    }

    /// <summary>Deletes a user from the cloud file on this computer and its backup.</summary>
    /// <param name="keepsAccount">Whether the account stays on the server. Progress that wasn't copied completely is
    /// kept then.</param>
    public async Task DeleteAsync(string uid, bool keepsAccount)
    {
        if (!File.Exists(FilePath) || (keepsAccount && !HasDoneNote(device.Folder, uid)))
            return;
        try
        {
            await Task.Run(() =>
            {
                foreach (var path in new[] { FilePath, DailyBackup.PathOf(FilePath) }.Where(File.Exists))
                    DatabaseRepair.EraseDeleted(path, [Secrets.Digest(uid)]);
            });
        }
        catch (Exception error) when (error is SqliteException or CloudException or IOException
            or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] Deleted data may still be in the file on this computer: " + error.Message);
        }

        DamagedFiles.DeleteAll(FilePath);
    }

    /// <summary>Whether a user's nodes were copied completely.</summary>
    private bool IsDone(CloudUser user) => ReadDoneNotes(device.Folder).Contains(GetDoneNote(user));

    private static string[] ReadDoneNotes(string folder) => DeviceFile.Read(folder, DoneFile)?.Split('\n') ?? [];

    /// <summary>Whether the nodes of an account with this uid were ever copied completely.</summary>
    private static bool HasDoneNote(string folder, string uid) =>
        ReadDoneNotes(folder).Any(note => note.Split(' ')[0] == uid);

    /// <summary>Returns the entry for a user. It has the time of creation, since a server that was restored from an
    /// older backup creates the account again.</summary>
    private static string GetDoneNote(CloudUser user) => $"{user.Uid} {user.CreatedMilliseconds}";

    /// <summary>Waits for the answers, then notes that the user's nodes were copied. After an error, the next start
    /// tries again.</summary>
    private async Task FinishAsync(List<Task> answers, CloudUser user)
    {
        try
        {
            await Task.WhenAll(answers);
            DeviceFile.Write(
                device.Folder, DoneFile, $"{DeviceFile.Read(device.Folder, DoneFile)}{GetDoneNote(user)}\n");
            // Update this device's copy, with which the next start would begin.
            foreach (var (tree, path) in device.NodeCache?.FindAll() ?? [])
                (tree == NodeNames.DefaultTree ? device.Database : device.Workflows).Refresh(path).LogErrors();
        }
        catch (Exception error) when (error is CloudException or IOException or UnauthorizedAccessException)
        {
            Warn(error);
        }
        finally
        {
            // Another user may have signed in since.
            if (_importingUid == user.Uid)
                _importingUid = null;
        }
    }

    private static void Warn(Exception error) =>
        Log.Warning("[Cloud] Progress from this computer may not be on the server yet: " + error.Message);

    /// <summary>Returns all nodes of a user in the cloud file on this computer.</summary>
    private List<(string Tree, string[] Path, object Value)> NodesOf(string uid)
    {
        if (!File.Exists(FilePath))
            return [];
        using SqliteStore file = new(FilePath);
        NodeStore nodes = new(file);
        return
        [
            .. from tree in new[] { NodeNames.DefaultTree, NodeNames.WorkflowTree }
               from node in new AccessRules(nodes, tree).FindOwnedNodes(uid)
               let value = nodes.Read(tree, node)
               where value is not null
               select (tree, node, value),
        ];
    }

    private static List<(string Tree, string[] Path, object Value)> GetChunks(
        List<(string Tree, string[] Path, object Value)> nodes) =>
    [
        .. from node in nodes
           from chunk in NodeChunks.Split(node.Path, node.Value)
           select (node.Tree, chunk.Path, chunk.Value),
    ];
}
