namespace Backend;

/// <summary>Tells how much space a disk has left.</summary>
internal static class DiskSpace
{
    /// <summary>Returns the free bytes on the disk of a file; the highest number if it isn't known, as for a network
    /// folder.</summary>
    public static long FreeBytes(string path)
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
