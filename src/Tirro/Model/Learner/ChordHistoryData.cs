using System.Globalization;
using Orvo.Core.Extensions;
using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>Newest first as loaded; what is played in this run comes at the end.</summary>
public record struct ChordHistoryData() : IAppendableJson
{
    public const string Key = "tirro.model/chord_manager";

    /// <summary>Where it is read later, what comes after that.</summary>
    private IEnumerable<ChordHistoryDatapoint> _points = [];
    private StoredPoints? _stored;

    public IEnumerable<ChordHistoryDatapoint> HistoryDatapoints
    {
        readonly get => _stored is null ? _points : Join(_stored.Read(), _points);
        set => (_stored, _points) = (null, value);
    }

    /// <summary>By song, then by time.</summary>
    public JsonNode Json
    {
        readonly get
        {
            var songs = JsonNode.Object();
            foreach (var point in HistoryDatapoints)
            {
                if (!songs.Has(point.songId))
                    songs[point.songId] = JsonNode.Object();
                songs[point.songId][NameOf(point)] = JsonRecord.ToJson(Clamped(point));
            }

            return songs;
        }
        set => HistoryDatapoints = ReadAll(value);
    }

    /// <summary>The result of a song that still goes on takes the place of its last one.</summary>
    public readonly ChordHistoryData With(ChordHistoryDatapoint played) => this with
    {
        _points = [.. _points.Any() && IsSame(_points.Last(), played) ? _points.SkipLast(1) : _points, played],
    };

    public void SetLazySource(Func<JsonNode?> read)
    {
        _stored = new(read);
        _points = [];
    }

    /// <summary>Once this has completed, nobody who asks has to wait. What could not be read before is tried
    /// again.</summary>
    public readonly Task Prepare() =>
        _stored is { IsRead: false } stored ? Task.Run(() => stored.Read(isAgain: true)) : Task.CompletedTask;

    public readonly IEnumerable<AppendedEntry>? AddedSince(IAppendableJson older)
    {
        if (older is not ChordHistoryData former)
            return null;
        var (now, known) =
            _stored == former._stored ? (_points, former._points) : (HistoryDatapoints, former.HistoryDatapoints);
        var length = known.Count();
        var same = now.Zip(known).TakeWhile(static pair => pair.First == pair.Second).Count();
        if (same == length)
            return now.Skip(same).Select(static point => Entry(null, point));
        return same == length - 1 && now.Skip(same).ToArray() is [var last, .. var later] && IsSame(known.Last(), last)
            ? later.Select(static point => Entry(null, point)).Prepend(Entry(known.Last(), last))
            : null;

        static AppendedEntry Entry(ChordHistoryDatapoint? before, ChordHistoryDatapoint point) => new(
            $"{point.songId}/{NameOf(point)}", before is { } former ? JsonRecord.ToJson(Clamped(former)) : null,
            JsonRecord.ToJson(Clamped(point)));
    }

    /// <summary>As ISO 8601 counts.</summary>
    public static int GetWeekOfYear(DateTime time) => ISOWeek.GetWeekOfYear(time);

    /// <summary>Of the song that was played last, newest first. Ask after its result has been added.</summary>
    public readonly IEnumerable<ChordHistoryDatapoint> GetHistory(int length)
    {
        var points = HistoryDatapoints.ToList();
        return points.Count == 0 ? [] : points
            .Where(p => p.songId == points[^1].songId)
            .OrderByDescending(static p => p.timeStamp)
            .Distinct()
            .Take(length);
    }

    /// <summary>The same week of other years counts as well.</summary>
    public readonly int RepetitionsForChordWeek(string chord, int weekOfYear) => HistoryDatapoints
        .Where(p => GetWeekOfYear(p.timeStamp) == weekOfYear)
        .SelectMany(static p => (p.labels ?? []).Zip(p.repetitions ?? []))
        .Where(played => played.First == chord)
        .Sum(static played => played.Second);

    private static ChordHistoryDatapoint[] ReadAll(JsonNode songs) =>
    [
        .. songs.Items.SelectMany(static song => song.Members).SelectMany(Read)
            .OrderByDescending(static point => point.timeStamp),
    ];

    /// <summary>What was played before the stored ones were read is among them already.</summary>
    private static IEnumerable<ChordHistoryDatapoint> Join(
        ChordHistoryDatapoint[] stored, IEnumerable<ChordHistoryDatapoint> played)
    {
        var names = played.Select(static point => (point.songId, NameOf(point))).ToHashSet();
        if (names.Count == 0)
            return stored;
        var begin = played.Min(static point => point.timeStamp).AddDays(-1);
        return stored.Where(point => point.timeStamp < begin || !names.Contains((point.songId, NameOf(point))))
            .Concat(played);
    }

    private static bool IsSame(ChordHistoryDatapoint one, ChordHistoryDatapoint other) =>
        (one.songId, one.timeStamp) == (other.songId, other.timeStamp);

    private static string NameOf(ChordHistoryDatapoint point) => point.timeStamp.ToStandardizedString();

    /// <summary>A chord that was never due has no percentage, for which the profile would refuse the whole
    /// history.</summary>
    private static ChordHistoryDatapoint Clamped(ChordHistoryDatapoint point) => point with
    {
        percentages = [.. (point.percentages ?? []).Select(static part => float.IsFinite(part) ? part : 0)],
    };

    /// <summary>Years bring ten thousands of them, for which the way that reads any record takes long. None where
    /// something is missing.</summary>
    private static ChordHistoryDatapoint? ReadUsual(JsonNode json)
    {
        var (labels, repetitions, total, parts) =
            (json["labels"], json["repetitions"], json["totalChords"], json["percentages"]);
        return json["songId"] is not { Kind: JsonKind.Text } song
            || new[] { labels, repetitions, total, parts }.Any(static list => list.Kind != JsonKind.Array)
            ? null
            : new()
            {
                songId = song.AsText, labels = [.. labels.Items.Select(static chord => chord.AsText)],
                repetitions = [.. repetitions.Items.Select(static count => count.AsInt)],
                totalChords = [.. total.Items.Select(static count => count.AsInt)],
                percentages = [.. parts.Items.Select(static part => part.AsFloat)],
            };
    }

    /// <summary>One result that can't be read does not cost the others.</summary>
    private static IEnumerable<ChordHistoryDatapoint> Read(KeyValuePair<string, JsonNode> stored)
    {
        ChordHistoryDatapoint point;
        try
        {
            point = ReadUsual(stored.Value) ?? JsonRecord.FromJson<ChordHistoryDatapoint>(stored.Value);
            point.timeStamp = stored.Key.ToStandardizedDateTime();
        }
        catch (FormatException error)
        {
            Log.Error($"A chord result of {stored.Key} can't be read: {error.Message}");
            yield break;
        }

        yield return point;
    }

    /// <summary>What was played before this run.</summary>
    private sealed class StoredPoints(Func<JsonNode?> read)
    {
        private readonly Lock _lock = new();
        private volatile ChordHistoryDatapoint[]? _points;
        private bool _hasFailed;

        public bool IsRead => _points is not null;

        /// <summary>Empty where it can't be read. Another try may take long, so not everybody who asks makes
        /// one.</summary>
        public ChordHistoryDatapoint[] Read(bool isAgain = false)
        {
            lock (_lock)
            {
                if (_points is null && (isAgain || !_hasFailed))
                {
                    _points = read() is { } json ? ReadAll(json) : null;
                    _hasFailed = _points is null;
                }

                return _points ?? [];
            }
        }
    }
}
