namespace Backend;

/// <summary>The file that keeps this device signed in over a restart: a session code, and the user it stands
/// for.</summary>
internal sealed class SavedSession
{
    private const string FileName = "session";

    private readonly string _folder;

    public SavedSession(string folder)
    {
        _folder = folder;
        var lines = DeviceFile.Read(folder, FileName)?.Split('\n', 2) ?? [];
        Code = lines.FirstOrDefault("");
        User = Code.Length > 0 ? ReadUser(lines.ElementAtOrDefault(1)) : null;
    }

    /// <summary>Whether no user has ever been signed in on this device.</summary>
    public static bool HasNeverSignedIn(string folder) => DeviceFile.Read(folder, FileName) is null;

    public string Code { get; private set; }

    /// <summary>The signed-in user, as the cloud has last described them; null if there is none.</summary>
    public CloudUser? User { get; private set; }

    /// <summary>Ends the session for this run only. The file stays: another running copy of the program may have
    /// written a newer session to it.</summary>
    public void End() => (Code, User) = ("", null);

    /// <summary>Sets the session, and writes it to the file. If writing fails, the session lasts until the application
    /// ends.</summary>
    public void Save(string code, CloudUser? user)
    {
        if (code == Code && user == User)
            return;
        var before = Code;
        (Code, User) = (code, user);
        try
        {
            // An unchanged code doesn't overwrite a newer session of another running copy.
            if (code == before && (DeviceFile.Read(_folder, FileName) ?? "").Split('\n')[0] != before)
                return;
            DeviceFile.Write(
                _folder, FileName, user is null ? "" : $"{code}\n{TreeWriter.ToText(user.ToData())}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Cloud] The session couldn't be saved for the next start: {error.Message}");
        }
    }

    private static CloudUser? ReadUser(string? json)
    {
        try
        {
            return json is null ? null : CloudUser.FromData(Tree.FromJson(JsonNode.Parse(json)));
        }
        catch (Exception error) when (error is FormatException or CloudException)
        {
            return null;
        }
    }
}
