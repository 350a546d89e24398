using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// Who may read and write which nodes. What belongs to a user stands below "users" and the uid.
internal static class Access
{
    public static void Check(NodeStore nodes, string instance, CloudUser? user, string[] path, bool writes)
    {
        if (!IsAllowed(nodes, instance, user, path, writes))
            throw new CloudException(
                CloudError.PermissionDenied, $"Permission denied: \"{NodePath.Join(path)}\" can't be {(writes ? "written" : "read")} from here.");
    }

    private static bool IsAllowed(NodeStore nodes, string instance, CloudUser? user, string[] path, bool writes)
    {
        for (var i = 0; i < path.Length; i++)
            switch (path[i])
            {
                case "users":
                    return user is not null && i + 1 < path.Length && path[i + 1] == user.Uid;
                case "user_ids":
                    return user is not null && i + 1 < path.Length && path[i + 1] == CommonId(user.Uid);
                case "flows":
                    return !writes;
            }

        // The rest belongs to everybody who is signed in, as long as it does not hold the users' nodes.
        return user is not null && !nodes.HoldsUsers(instance, path);
    }

    /// The id that a user may show to others.
    private static string CommonId(string uid) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(uid)));
}
