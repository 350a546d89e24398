namespace Backend;

/// <summary>The settings of a cloud: its location, which is the path of a file or the URL of a server, the folder for
/// the device's own files, and the limits of a server.</summary>
public sealed record CloudOptions(string Location, string DeviceFolder)
{
    /// <summary>The name of the file in the device's folder that contains the server's URL.</summary>
    public const string ServerUrlFile = "cloud-address";

    /// <summary>The name of the cloud's file in the device's folder, for users without a server.</summary>
    internal const string LocalFile = "cloud.db";

    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>The folder of published files: initial configuration and workflows, and content that the web services
    /// serve.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>The path of the song catalogue in the content folder. It lists the countries that have songs.</summary>
    public string SongCatalogue { get; init; } = "songs/catalogue.json";

    /// <summary>Whether the device keeps a copy of the user's nodes, to start without a network. Should be off on
    /// shared computers.</summary>
    public bool EnablePersistence { get; init; } = true;

    /// <summary>Draws a certificate as a PDF file; null if certificates can't be printed.</summary>
    public Func<Certificate, byte[]>? PrintCertificate { get; init; }

    /// <summary>Multiplies the number of records and commits that are kept, since a server serves many
    /// computers.</summary>
    internal int RetentionFactor { get; init; } = 1;

    /// <summary>How many values a single call that changes nodes may read and write, since other calls wait for
    /// it.</summary>
    internal int MaxValuesPerCall { get; init; } = int.MaxValue;

    /// <summary>How many bytes an account may write in a day.</summary>
    internal long MaxDailyBytesOfAccount { get; init; } = long.MaxValue;

    /// <summary>How many computers may share a network address, as in a school.</summary>
    internal int ComputersPerAddress { get; init; } = 1000;

    /// <summary>How many bytes all accounts at one network address may write in a day.</summary>
    internal long MaxDailyBytesOfAddress =>
        MaxDailyBytesOfAccount == long.MaxValue ? long.MaxValue : ComputersPerAddress * 5_000_000L;

    /// <summary>Whether this cloud is a server for devices on other computers.</summary>
    internal bool IsServer { get; init; }

    /// <summary>The key that allows this device to publish on a server; null for ordinary users.</summary>
    public string? OperatorKey { get; init; }

    /// <summary>The URLs of real servers that answer HTTP requests instead of the cloud, by the host that they
    /// replace.</summary>
    public IReadOnlyDictionary<string, Uri> ServersByHost { get; init; } = new Dictionary<string, Uri>();

    /// <summary>The server that this device has used before; null if there is none.</summary>
    internal Uri? SavedServer =>
        ReadServerUrl(DeviceFolder) is { } address && IsServerUrl(address, out var server) ? server : null;

    /// <summary>Returns the location of the cloud for this start: the requested one if there is any, otherwise the
    /// server that the device has used before, otherwise the file on this computer.</summary>
    public static string ChooseLocation(string deviceFolder, string? requested)
    {
        if (requested is null && ReadServerUrl(deviceFolder) is { } address)
            return address;
        // A server's URL is saved once it has answered. If a file is requested, the saved URL is deleted.
        if (requested is not null && !IsServerUrl(requested, out _))
            DeviceFile.Write(deviceFolder, ServerUrlFile, "");
        return requested is { Length: > 0 } ? requested : GetLocalPath(deviceFolder);
    }

    /// <summary>Whether the cloud's location is the URL of a server, and not the path of a file. Throws for a URL
    /// without https.</summary>
    public static bool IsServerUrl(string location, out Uri server)
    {
        server = null!;
        // Check this first: parsing the path of a file as a URL is slow.
        if (!location.Contains(Uri.SchemeDelimiter) || !Uri.TryCreate(location, UriKind.Absolute, out server!)
            || !server.Scheme.StartsWith(Uri.UriSchemeHttp, StringComparison.Ordinal))
        {
            return false;
        }
        // Passwords and progress must be encrypted on the network.
        return server.Scheme == Uri.UriSchemeHttps || server.IsLoopback
            ? true
            : throw new CloudException(
                CloudError.InvalidArgument, $"The address \"{location}\" must begin with https.");
    }

    /// <summary>Returns the path of the cloud's file on this computer, for users without a server.</summary>
    public static string GetLocalPath(string deviceFolder) => Path.Combine(deviceFolder, LocalFile);

    /// <summary>Saves the server's URL for the next start.</summary>
    internal void SaveServerUrl()
    {
        try
        {
            if (DeviceFile.Read(DeviceFolder, ServerUrlFile) != Location)
                DeviceFile.Write(DeviceFolder, ServerUrlFile, Location);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] The server's address couldn't be saved for the next start: " + error.Message);
        }
    }

    /// <summary>Reads the saved URL of the server. Returns null if there is none, or if the file is damaged.</summary>
    private static string? ReadServerUrl(string deviceFolder)
    {
        // A file that was written by hand may end with a line break.
        if (DeviceFile.Read(deviceFolder, ServerUrlFile)?.Trim() is not { Length: > 0 } address)
            return null;
        try
        {
            if (IsServerUrl(address, out _))
                return address;
        }
        catch (CloudException)
        {
            // An address without https can't have been saved by this program.
        }

        Log.Warning(
            "[Cloud] The saved address of the server is damaged, so the cloud file on this computer is used. " +
            "Start with --cloud and the address to go back.");
        return null;
    }
}
