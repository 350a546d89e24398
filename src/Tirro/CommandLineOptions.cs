using Backend;

namespace Tirro;

/// <summary>The options from the command line.</summary>
internal sealed class CommandLineOptions
{
    public const string HelpText = """
        Tirro [LINK]                starts Tirro; a link opens its page
          --data FOLDER             keeps everything below this folder, as a device of its own
          --cloud FILE              keeps the cloud there, where other devices on this computer find it too; never on a
                                    network drive, where copies of the program would damage it
          --cloud https://ADDRESS   uses the cloud of this server, from now on
          --alone                   keeps everything in its own file this time, and asks no server; it doesn't reach
                                    the account of whoever is signed in there
          --tablet                  opens as on a tablet: wide, with more beside one another
          --server HOST=ADDRESS     a real server answers for one of the cloud's hosts; may be given often
          --times                   tells when each step of the start was done, and ends with the first page
          --rehearse FILE           opens pages without a window, and notes there what has to be compiled for them:
                                    for the compiler that works ahead (.mibc), or for the runtime
          --remind HOUR DAYS        shows the reminder of this hour without a window; the system calls it
          --help                    shows this list
        """;

    /// <summary>The folder for all files of the program, or null for the user's own folders.</summary>
    public string? DataFolder { get; private set; }

    /// <summary>The path of the cloud's file, or the URL of its server. If null, the server of the last start is used,
    /// or else the file in the data folder.</summary>
    public string? CloudLocation { get; private set; }

    /// <summary>The real servers that answer for hosts of the cloud, by the name of the host.</summary>
    public Dictionary<string, Uri> Servers { get; } = [];

    /// <summary>Whether the program uses its own file as the cloud this time, and asks no server.</summary>
    public bool IsOffline { get; private set; }

    public bool IsTablet { get; private set; }

    public bool PrintsTimes { get; private set; }

    public bool WantsHelp { get; private set; }

    public string Link { get; private set; } = "";

    /// <exception cref="FormatException">An option is unknown, or its value is missing.</exception>
    public static CommandLineOptions Parse(string[] arguments)
    {
        // A link can come from a stranger, so nothing after it is read as an option.
        if (arguments is [var link, ..] && link.StartsWith(CloudLinks.Scheme, StringComparison.Ordinal))
            return new() { Link = link };
        CommandLineOptions options = new();
        Queue<string> remaining = new(arguments);
        while (remaining.TryDequeue(out var argument))
            options.ReadOption(argument, remaining);
        return options;
    }

    /// <summary>The arguments that start the program again with the same options, but without a server.</summary>
    public IEnumerable<string> OfflineArguments =>
    [
        "--alone", .. DataFolder is null ? [] : (string[])["--data", Path.GetFullPath(DataFolder)],
        .. Servers.SelectMany(static server => new[] { "--server", $"{server.Key}={server.Value}" }),
        .. IsTablet ? (string[])["--tablet"] : [], .. Link.Length > 0 ? (string[])[Link] : [],
    ];

    private void ReadOption(string argument, Queue<string> remaining)
    {
        switch (argument)
        {
            case "--data":
                DataFolder = ReadValue();
                break;
            case "--cloud":
                CloudLocation = ReadValue();
                break;
            case "--server":
                if (ReadValue().Split('=', 2) is not [var name, var urlText]
                    || !Uri.TryCreate(urlText, UriKind.Absolute, out var server))
                {
                    throw new FormatException($"{argument} needs HOST=ADDRESS behind it.");
                }

                Servers[name] = server;
                break;
            case "--alone":
                IsOffline = true;
                break;
            case "--tablet":
                IsTablet = true;
                break;
            case "--times":
                PrintsTimes = true;
                break;
            case "--help" or "-h" or "-?" or "/?":
                WantsHelp = true;
                break;
            default:
                if (argument.StartsWith('-') || Link.Length > 0)
                    throw new FormatException($"Tirro doesn't know \"{argument}\".");
                Link = argument;
                break;
        }

        string ReadValue() => remaining.TryDequeue(out var value) && !value.StartsWith("--", StringComparison.Ordinal)
            ? value : throw new FormatException($"Something is missing behind {argument}.");
    }
}
