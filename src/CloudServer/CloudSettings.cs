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

    public Outbox Outbox => new(Path.GetFullPath(Path.Combine(Folder, "outbox")));

    /// Who knows it may publish. Without one nobody may.
    public string? OperatorKey { get; init; }
}
