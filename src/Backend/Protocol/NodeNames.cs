using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>The names of the trees, and those in a path that decide whom a node belongs to. They are stored, so none
/// can change.</summary>
internal static class NodeNames
{
    public const string DefaultTree = "default";
    public const string WorkflowTree = "workflow";

    /// <summary>The node at the root of the default tree with the tasks that run at a certain time.</summary>
    public const string TaskQueue = "queue-v1";

    /// <summary>The node below which song plays are counted.</summary>
    public const string SongPlays = "song_stats";

    public const string WorkflowGraphs = "flows";

    /// <summary>The name below which the next name is the <see cref="PublicId"/> of the owner.</summary>
    public const string BeforePublicId = "user_ids";

    /// <summary>The names below which the next name is the uid of the owner.</summary>
    public static readonly string[] BeforeUid = ["users", "attributes", "signal"];

    /// <summary>The names that decide about the access to all nodes below them. In a path, the first one
    /// counts.</summary>
    public static readonly string[] Reserved = [.. BeforeUid, BeforePublicId, WorkflowGraphs, TaskQueue, SongPlays];

    /// <summary>Returns the id that other users may know. The uid stays secret.</summary>
    public static string PublicId(string uid) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(uid)));

    /// <summary>Returns the uid of a node's owner; null if it belongs to no user.</summary>
    public static string? FindOwner(string[] path)
    {
        var index = Array.FindIndex(path, Reserved.Contains);
        return index >= 0 && BeforeUid.Contains(path[index]) ? path.ElementAtOrDefault(index + 1) : null;
    }

    /// <summary>Whether a path lies below the node where song plays are counted.</summary>
    public static bool IsSongPlay(string[] path) => Array.Find(path, Reserved.Contains) == SongPlays;
}
