namespace CloudServer;

/// The section "Cloud" of the settings: of the command line (--Cloud:Folder=…), the environment (Cloud__Folder) or
/// appsettings.json.
internal sealed class CloudSettings
{
    /// Where the database file and the mails lie.
    public string Folder { get; init; } = Path.Combine(
        Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
        "TirroCloud");

    /// A PostgreSQL connection string. Without one, everything is kept in a file.
    public string? Postgres { get; init; }

    /// What is published: configuration, flows, shop, and content that devices don't have.
    public string Content { get; init; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// Who delivers mails, such as those about a forgotten password. Without one they are left in the folder "outbox".
    public MailServer? Mail { get; init; }

    public Outbox Outbox => new(Path.GetFullPath(Path.Combine(Folder, "outbox")), Mail);

    /// Who knows it may publish. Without one nobody may.
    public string? OperatorKey { get; init; }
}
