namespace Backend;

/// <summary>The settings of a cloud: its location, which is a file or a server's address, and the folder for the
/// device's own files.</summary>
public sealed record CloudOptions(string Location, string DeviceFolder)
{
    /// <summary>The file in a device's folder that has the server's address.</summary>
    public const string AddressFile = "cloud-address";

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

    /// <summary>Multiplies the number of messages, records and commits that are kept, since a server serves many
    /// computers.</summary>
    internal int RetentionFactor { get; init; } = 1;

    /// <summary>How many values a single change may read and write, since other calls wait for it.</summary>
    internal int MaxValuesOfCall { get; init; } = int.MaxValue;

    /// <summary>How many bytes an account may write in a day.</summary>
    internal long DailyBytes { get; init; } = long.MaxValue;

    /// <summary>How many computers may share a network address, as in a school.</summary>
    internal int ComputersPerAddress { get; init; } = 1000;

    /// <summary>How many bytes all accounts at one network address may write in a day.</summary>
    internal long DailyAddressBytes => DailyBytes == long.MaxValue ? long.MaxValue : ComputersPerAddress * 5_000_000L;

    /// <summary>Whether this cloud is a server for devices on other computers.</summary>
    internal bool IsServer { get; init; }

    /// <summary>The key that allows this device to publish on a server; null for ordinary users.</summary>
    public string? OperatorKey { get; init; }

    /// <summary>Hosts that a real server answers instead of the cloud, each with the server's address.</summary>
    public IReadOnlyDictionary<string, Uri> Servers { get; init; } = new Dictionary<string, Uri>();

    /// <summary>The server that this device has used before; null if there is none.</summary>
    internal Uri? SavedServer =>
        ReadAddress(DeviceFolder) is { } address && ServerLink.IsServerAddress(address, out var server) ? server : null;

    /// <summary>Returns the location of the cloud for a start: the given one, else the server that the device has used
    /// before, else the device's own file.</summary>
    public static string ChooseLocation(string deviceFolder, string? requested)
    {
        if (requested is null && ReadAddress(deviceFolder) is { } address)
            return address;
        // A server is saved once it has answered. With a file, a saved one is deleted.
        if (requested is not null && !ServerLink.IsServerAddress(requested, out _))
            DeviceFile.Write(deviceFolder, AddressFile, "");
        return requested is { Length: > 0 } ? requested : LocalFile(deviceFolder);
    }

    /// <summary>The device's own file, for users without a server.</summary>
    public static string LocalFile(string deviceFolder) => Path.Combine(deviceFolder, LocalCloudImport.FileName);

    /// <summary>Saves the server's address for the next start.</summary>
    internal void SaveAddress()
    {
        try
        {
            if (DeviceFile.Read(DeviceFolder, AddressFile) != Location)
                DeviceFile.Write(DeviceFolder, AddressFile, Location);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] The server's address is not known at the next start: " + error.Message);
        }
    }

    /// <summary>Reads the saved server's address. Returns null if there is none, or if the file is damaged.</summary>
    private static string? ReadAddress(string deviceFolder)
    {
        // A file that was written by hand may end with a line break.
        if (DeviceFile.Read(deviceFolder, AddressFile)?.Trim() is not { Length: > 0 } address)
            return null;
        try
        {
            if (ServerLink.IsServerAddress(address, out _))
                return address;
        }
        catch (CloudException)
        {
            // An address without https can't have been saved by this program.
        }

        Log.Warning(
            "[Cloud] The server's address on this computer is damaged, so its own file is used. " +
            "Start with --cloud and the address to go back.");
        return null;
    }
}
