namespace CloudServer;

/// <summary>The section "Cloud" of the settings, from the command line (--Cloud:Folder=…), the environment
/// (Cloud__Folder) or appsettings.json.</summary>
internal sealed class CloudSettings
{
    /// <summary>The folder of the database file and the mails. By default, it is in the home directory.</summary>
    public string Folder
    {
        get => field ??= Path.Combine(
            Environment.GetFolderPath(
                Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            "TirroCloud");
        init;
    }

    /// <summary>A PostgreSQL connection string. Without one, the database is a SQLite file.</summary>
    public string? Postgres { get; init; }

    /// <summary>The folder of published files: configuration, the effects of events ("flows.json"), the shop, and
    /// content that isn't installed with the application.</summary>
    public string Content { get; init; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>The server that delivers mails, such as those about a forgotten password. Without one, they stay in the
    /// folder "outbox".</summary>
    public MailServer? Mail { get; init; }

    public Outbox Outbox => field ??= Mail is { } mail
        ? new(Path.GetFullPath(Path.Combine(Folder, "outbox"))) { Sender = mail.Sender, LinkPrefix = mail.Links }
        : new(Path.GetFullPath(Path.Combine(Folder, "outbox")));

    /// <summary>The key with which operators can publish configuration and content for all devices. Without one, nobody
    /// can.</summary>
    public string? OperatorKey { get; init; }

    /// <summary>How many megabytes an account may write in a day. Copying five years of progress to the server takes
    /// 15.</summary>
    public int DailyMegabytes { get; init; } = 200;

    /// <summary>How many computers may share a network address, as in a school. They can all sign up within an hour,
    /// and share a daily quota.</summary>
    public int ComputersPerAddress { get; init; } = 1000;
}
