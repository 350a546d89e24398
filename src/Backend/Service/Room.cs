namespace Backend;

/// <summary>What a disk has left.</summary>
internal static class Room
{
    /// <summary>Bytes, where a file lies. Any number if nobody can tell, as on another computer.</summary>
    public static long Of(string path)
    {
        try
        {
            return new DriveInfo(Path.GetDirectoryName(Path.GetFullPath(path))!).AvailableFreeSpace;
        }
        catch (Exception error) when (error is ArgumentException or IOException or UnauthorizedAccessException)
        {
            return long.MaxValue;
        }
    }
}
