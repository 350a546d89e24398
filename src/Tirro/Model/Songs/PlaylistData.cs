using Orvo.Core.Extensions;
using Orvo.Core.Immutable;
using Orvo.Core.Utility;
using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>A list of songs that the learner has made, or that another learner has shared.</summary>
public record struct PlaylistData : IJsonSerializable
{
    public DateTime Modified;
    public IEnumerable<string> Songs;
    public string name;

    /// <summary>The id that the playlist has with the learner who shared it; null for the learner's own playlists,
    /// and for shared ones that they have edited.</summary>
    public string? origin;

    public PlaylistData(string name, DateTime modified, string? origin, IEnumerable<string>? songs)
    {
        this.name = name;
        this.origin = origin;
        Modified = modified;
        Songs = songs?.ToArray() ?? [];
    }

    public JsonNode Json
    {
        readonly get
        {
            var json = JsonNode.Object();
            json["name"] = name;
            json["origin"] = origin ?? "";
            json["modified"] = Modified.ToRoundTripString();
            json["songs"] = Songs.ToJsonArray();
            return json;
        }
        set => this = new(
            value["name"].AsText,
            value["modified"].AsText.ToRoundTripDateTime(),
            value["origin"].AsText is { Length: > 0 } text ? text : null,
            value["songs"].Items.Select(static song => song.AsText));
    }

    internal static DateTime Now => Stage.Running.Clock.UtcNow.UtcDateTime;

    public static PlaylistData New(string name) => new(name, Now, null, null);

    public static string NewUid() => UniqueIdentifier.Generate();

    /// <summary>Adds a song at the end, unless the playlist already has it.</summary>
    public readonly PlaylistData Append(DateTime modified, string additionalSong) =>
        new(name, modified, null, Songs.Append(additionalSong).Distinct());

    public readonly Ref<PlaylistData> Remove(string songId) =>
        new PlaylistData(name, Modified, null, Songs.Where(song => song != songId));

    public readonly Ref<PlaylistData> Rename(string newName) => new PlaylistData(newName, Modified, null, Songs);

    public readonly string? GetSongId(int index) => index < 0 ? null : Songs.ElementAtOrDefault(index);
}
