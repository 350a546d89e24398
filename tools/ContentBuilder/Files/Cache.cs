using System.Security.Cryptography;
using System.Text;

namespace ContentBuilder.Files;

/// <summary>Finished files of this user, found by a hash of all that they were made from. Work trees and clean builds
/// share them.</summary>
internal sealed class Cache(string maker)
{
    private static readonly TimeSpan Kept = TimeSpan.FromDays(3);

    private static readonly string Folder = Path.Combine(CachesOfUser(), "tirro-content");

    /// <summary>The finished file; it is made if nobody did so before.</summary>
    public string Get(Product product)
    {
        var input = string.Join('\n', maker, product.Path, product.MadeFrom);
        var path = Path.Combine(Folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(input))));
        if (!File.Exists(path))
        {
            Directory.CreateDirectory(Folder);
            // Another build may be at the same file; whoever ends first wins, and both wrote the same.
            var unfinished = $"{path}.{Guid.NewGuid():N}";
            File.WriteAllBytes(unfinished, product.Make());
            File.Move(unfinished, path, overwrite: true);
        }

        File.SetLastWriteTimeUtc(path, DateTime.UtcNow);
        return path;
    }

    /// <summary>Removes what no build has asked for in a long time.</summary>
    public void Clean()
    {
        foreach (var file in new DirectoryInfo(Folder).EnumerateFiles())
        {
            if (DateTime.UtcNow - file.LastWriteTimeUtc > Kept)
                file.Delete();
        }
    }

    private static string CachesOfUser()
    {
        if (OperatingSystem.IsWindows())
            return Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData);
        return Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } chosen
            ? chosen : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".cache");
    }
}
