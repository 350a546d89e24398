namespace Backend;

/// What keeps this device signed in over a restart: a code of its own, in a file.
internal sealed class DeviceSession(CodeStore codes, string folder)
{
    private const string FileName = "session";

    private string _code = DeviceFile.Read(folder, FileName) ?? "";

    /// None once the session has ended, here or from elsewhere.
    public string? Uid => _code.Length > 0 ? codes.Find(CodeKind.Session, _code)?.Uid : null;

    /// A new code for this user, to be kept once it is committed.
    public string Renew(string uid)
    {
        End();
        return codes.Issue(CodeKind.Session, uid, TimeSpan.FromDays(3650));
    }

    public void End()
    {
        if (_code.Length > 0)
            codes.Take(CodeKind.Session, _code);
    }

    /// Counts for this run in any case.
    public void Keep(string code)
    {
        _code = code;
        try
        {
            DeviceFile.Write(folder, FileName, code);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] Who is signed in is not known at the next start: " + error.Message);
        }
    }
}
