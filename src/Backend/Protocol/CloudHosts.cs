namespace Backend;

/// <summary>The hosts that the cloud answers for, unless an option names a real server. Their domain is reserved, and
/// belongs to no one.</summary>
public static class CloudHosts
{
    /// <summary>The domain in which all these hosts are.</summary>
    public const string Domain = ".tirro.example";

    public const string Database = "data.tirro.example";
    public const string Workflows = "workflows.tirro.example";
    public const string Content = "content.tirro.example";
    public const string Flows = "flows.tirro.example";
    public const string Messages = "messages.tirro.example";
    public const string Shop = "shop.tirro.example";
    public const string Links = "links.tirro.example";
    public const string Country = "country.tirro.example";

    /// <summary>A file that lists the versions that may no longer run, one a line: application id, platform and
    /// version.</summary>
    public const string KillSwitch = $"https://{Content}/kill-switch.txt";

    /// <summary>URLs with their known answers, by which the application finds out whether there is a network.</summary>
    public static readonly IReadOnlyList<(string Address, string Body)> Connectivity =
    [
        ("http://check-1.tirro.example/generate_204", ""),
        ("http://check-2.tirro.example/hotspot-detect.html", Success + "\n"),
        ("http://check-3.tirro.example/ncsi.txt", "Microsoft NCSI"),
        ("http://check-4.tirro.example/check_network_status.txt", "NetworkManager is online\n"),
        ("http://check-5.tirro.example/generate_204", ""),
        ("http://check-6.tirro.example/success.html", Success),
    ];

    private const string Success = "<HTML><HEAD><TITLE>Success</TITLE></HEAD><BODY>Success</BODY></HTML>";
}
