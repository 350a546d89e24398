using System.Security.Cryptography;
using System.Text;
using Orvo.Core.Extensions;
using Tirro.Model;

namespace Tirro.Browser;

/// <summary>A playlist as a link, which carries all of it.</summary>
internal static class PlaylistLink
{
    public const string UrlParameterName = "share";

    private const string UrlParameterUid = "uid";
    private const string UrlParameterSongList = "songs";
    private const string UrlParameterChecksum = "c";

    /// <summary>No secret: it tells links that this application has written from others. All versions have the
    /// same.</summary>
    private const string Salt = "fourstrings-sing";

    private const int ChecksumLength = 6;

    public static Url Build(string id, PlaylistData playlist)
    {
        var link = Url.Parse("play/playlist");
        link.AddQueryParameter(UrlParameterName, playlist.name);
        link.AddQueryParameter(UrlParameterUid, id);
        link.AddQueryParameter(UrlParameterSongList, string.Join(' ', playlist.Songs));
        link.AddQueryParameter(UrlParameterChecksum, ChecksumOf(link));
        return link;
    }

    /// <exception cref="FormatException">Something is missing, or was changed on the way.</exception>
    public static PlaylistData Read(Url link)
    {
        if (ChecksumOf(link) != ValueOf(link, UrlParameterChecksum))
            throw new FormatException("Link does not match checksum");
        return new(
            ValueOf(link, UrlParameterName), PlaylistData.Now, ValueOf(link, UrlParameterUid),
            ValueOf(link, UrlParameterSongList).Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    private static string ChecksumOf(Url link)
    {
        var text = string.Join(':',
            Salt, ValueOf(link, UrlParameterName), ValueOf(link, UrlParameterUid), ValueOf(link, UrlParameterSongList));
        return SHA256.HashData(Encoding.UTF8.GetBytes(text)).ToBase62String()[..ChecksumLength];
    }

    private static string ValueOf(Url link, string name) =>
        link.GetQueryFirstParameter(name) ?? throw new FormatException($"The link has no \"{name}\".");
}
