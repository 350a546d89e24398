namespace Backend;

/// <summary>Where the cloud is that a device shares with others, a file or the address of a server, and where it keeps
/// its own things.</summary>
public sealed record CloudOptions(string Place, string DeviceFolder)
{
    /// <summary>Names the server in a device's folder.</summary>
    public const string AddressFile = "cloud-address";

    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>Files that the cloud is seeded from and that its web services serve.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>The song catalogue below the content folder. It tells in which countries there are songs.</summary>
    public string SongCatalogue { get; init; } = "songs/catalogue.json";

    /// <summary>Whether the device keeps what it has read from a server, to begin with it without a network. On a
    /// computer that many share, the next learner finds nothing then.</summary>
    public bool EnablePersistence { get; init; } = true;

    /// <summary>Draws a certificate as a PDF file; the cloud itself has no typefaces.</summary>
    public Func<Certificate, byte[]>? PrintCertificate { get; init; }

    /// <summary>How many times more messages, records and commits are kept than the devices of one computer
    /// need.</summary>
    internal int Room { get; init; } = 1;

    /// <summary>How many values a change may read and write, which others wait for.</summary>
    internal int MaxValuesOfCall { get; init; } = int.MaxValue;

    /// <summary>How many bytes each account may have written in a day.</summary>
    internal long LargestDay { get; init; } = long.MaxValue;

    /// <summary>How many computers there may be behind one address, such as those of a school.</summary>
    internal int ComputersOfPlace { get; init; } = 1000;

    /// <summary>How many bytes all of them may have written in a day. Most bring little along, and few five
    /// years.</summary>
    internal long LargestDayOfPlace => LargestDay == long.MaxValue ? long.MaxValue : ComputersOfPlace * 5_000_000L;

    /// <summary>Devices on other computers share it, and others wait while one is answered.</summary>
    internal bool IsServer { get; init; }

    /// <summary>Opens a server's cloud for those who publish. A file needs none.</summary>
    public string? OperatorKey { get; init; }

    /// <summary>Hosts that a real server answers instead of this process, each with the server's address.</summary>
    public IReadOnlyDictionary<string, Uri> Servers { get; init; } = new Dictionary<string, Uri>();

    /// <summary>The one that this device uses, if not now.</summary>
    internal Uri? KeptServer =>
        KeptAddress(DeviceFolder) is { } kept && Connection.IsAddress(kept, out var server) ? server : null;

    /// <summary>The place that this device uses: the one that the user has chosen for this start, or else the server
    /// that it has used before, or its own file.</summary>
    public static string PlaceFor(string deviceFolder, string? given)
    {
        if (given is null && KeptAddress(deviceFolder) is { } address)
            return address;
        // A server is remembered once it has answered, a file means that there is none any more.
        if (given is not null && !Connection.IsAddress(given, out _))
            DeviceFile.Write(deviceFolder, AddressFile, "");
        return given is { Length: > 0 } ? given : OwnPlace(deviceFolder);
    }

    /// <summary>The file of whoever has no server.</summary>
    public static string OwnPlace(string deviceFolder) => Path.Combine(deviceFolder, FormerCloud.FileName);

    /// <summary>This server is there, and is used from now on.</summary>
    internal void KeepAddress()
    {
        try
        {
            if (DeviceFile.Read(DeviceFolder, AddressFile) != Place)
                DeviceFile.Write(DeviceFolder, AddressFile, Place);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] The server's address is not known at the next start: " + error.Message);
        }
    }

    /// <summary>None if something else stands there, as a power cut may leave it.</summary>
    private static string? KeptAddress(string deviceFolder)
    {
        // Whoever writes the file by hand ends the line.
        if (DeviceFile.Read(deviceFolder, AddressFile)?.Trim() is not { Length: > 0 } kept)
            return null;
        try
        {
            if (Connection.IsAddress(kept, out _))
                return kept;
        }
        catch (CloudException)
        {
            // It was an address, but never one that this device has used.
        }

        Log.Warning(
            "[Cloud] The server's address on this computer is damaged, so its own file is used. " +
            "Start with --cloud and the address to go back.");
        return null;
    }
}
