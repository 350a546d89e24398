namespace CloudServer;

/// <summary>The section "Cloud" of the settings: of the command line (--Cloud:Folder=…), the environment
/// (Cloud__Folder) or appsettings.json.</summary>
internal sealed class CloudSettings
{
    /// <summary>Where the database file and the mails lie. Only whoever names no folder needs a home.</summary>
    public string Folder
    {
        get => field ??= Path.Combine(
            Environment.GetFolderPath(
                Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            "TirroCloud");
        init;
    }

    /// <summary>A PostgreSQL connection string. Without one, everything is kept in a file.</summary>
    public string? Postgres { get; init; }

    /// <summary>What is published: configuration, flows, shop, and content that devices don't have.</summary>
    public string Content { get; init; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Who delivers mails, such as those about a forgotten password. Without one they are left in the folder
    /// "outbox".</summary>
    public MailServer? Mail { get; init; }

    public Outbox Outbox => field ??= Mail is { } mail
        ? new(Path.GetFullPath(Path.Combine(Folder, "outbox"))) { Sender = mail.Sender, Links = mail.Links }
        : new(Path.GetFullPath(Path.Combine(Folder, "outbox")));

    /// <summary>Who knows it may publish. Without one nobody may.</summary>
    public string? OperatorKey { get; init; }

    /// <summary>How much each account may have written in a day. Five years that come along are 15.</summary>
    public int DailyMegabytes { get; init; } = 200;

    /// <summary>How many may be behind one address, as those of a school are. They can all sign up within an hour, and
    /// share what is written from there in a day.</summary>
    public int ComputersPerAddress { get; init; } = 1000;
}
