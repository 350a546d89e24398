namespace Backend;

/// <summary>What keeps this device signed in over a restart: a code of its own in a file, and whom it stands
/// for.</summary>
internal sealed class KeptSession
{
    private const string FileName = "session";

    private readonly string _folder;

    public KeptSession(string folder)
    {
        _folder = folder;
        var lines = DeviceFile.Read(folder, FileName)?.Split('\n', 2) ?? [];
        Code = lines.FirstOrDefault("");
        User = Code.Length > 0 ? ReadUser(lines.ElementAtOrDefault(1)) : null;
    }

    /// <summary>Nobody has ever been signed in there.</summary>
    public static bool IsNew(string folder) => DeviceFile.Read(folder, FileName) is null;

    public string Code { get; private set; }

    /// <summary>As they were when this device last heard of them.</summary>
    public CloudUser? User { get; private set; }

    /// <summary>It was ended elsewhere, which every start finds out again. In the file there may be a newer one by now,
    /// of another copy of the program.</summary>
    public void End() => (Code, User) = ("", null);

    /// <summary>Counts for this run in any case.</summary>
    public void Keep(string code, CloudUser? user)
    {
        if (code == Code && user == User)
            return;
        var before = Code;
        (Code, User) = (code, user);
        try
        {
            // Only a new code takes the place of whatever is there.
            if (code == before && (DeviceFile.Read(_folder, FileName) ?? "").Split('\n')[0] != before)
                return;
            DeviceFile.Write(
                _folder, FileName, user is null ? "" : $"{code}\n{Tree.ToJson(user.ToData()).ToJson()}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] Who is signed in is not known at the next start: " + error.Message);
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
