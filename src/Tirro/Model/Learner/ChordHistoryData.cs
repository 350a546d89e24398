using System.Globalization;
using Orvo.Core.Extensions;
using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>How the learner has played the chords of songs. Stored results come first, beginning with the newest; those
/// of this run are appended.</summary>
public record struct ChordHistoryData() : IAppendableJson
{
    public const string Key = "tirro.model/chord_manager";

    /// <summary>The results of this run if the stored ones are loaded on demand, otherwise all.</summary>
    private IEnumerable<ChordHistoryDatapoint> _points = [];
    private StoredPoints? _stored;

    public IEnumerable<ChordHistoryDatapoint> HistoryDatapoints
    {
        readonly get => _stored is null ? _points : Join(_stored.Read(), _points);
        set => (_stored, _points) = (null, value);
    }

    /// <summary>The results as JSON: an object for each song, with its results by their times.</summary>
    public JsonNode Json
    {
        readonly get
        {
            var songs = JsonNode.Object();
            foreach (var point in HistoryDatapoints)
            {
                if (!songs.Has(point.songId))
                    songs[point.songId] = JsonNode.Object();
                songs[point.songId][GetKey(point)] = JsonRecord.ToJson(WithFinitePercentages(point));
            }

            return songs;
        }
        set => HistoryDatapoints = ReadResults(value);
    }

    /// <summary>Appends a result. It replaces the last one if both belong to the same playthrough, which is reported
    /// several times.</summary>
    public readonly ChordHistoryData With(ChordHistoryDatapoint played) => this with
    {
        _points =
            [.. _points.Any() && IsSamePlaythrough(_points.Last(), played) ? _points.SkipLast(1) : _points, played],
    };

    public void SetLazySource(Func<JsonNode?> read)
    {
        _stored = new(read);
        _points = [];
    }

    /// <summary>Loads the stored results on another thread, so that the main thread needn't wait for them later. If
    /// that has failed before, it is tried again.</summary>
    public readonly Task Prepare() =>
        _stored is { IsRead: false } stored ? Task.Run(() => stored.Read(retry: true)) : Task.CompletedTask;

    public readonly IEnumerable<AppendedEntry>? AddedSince(IAppendableJson older)
    {
        if (older is not ChordHistoryData previous)
            return null;
        // With the same stored results, only those of this run have to be compared.
        var isStoredSame = _stored == previous._stored;
        ChordHistoryDatapoint[] newPoints = [.. isStoredSame ? _points : HistoryDatapoints];
        ChordHistoryDatapoint[] oldPoints = [.. isStoredSame ? previous._points : previous.HistoryDatapoints];
        var unchanged = newPoints.Zip(oldPoints).TakeWhile(static pair => pair.First == pair.Second).Count();
        var added = newPoints.Skip(unchanged).Select(static point => CreateEntry(null, point));
        if (unchanged == oldPoints.Length)
            return added;
        // The last result may have been replaced by a later one of the same playthrough.
        var isLastReplaced = unchanged == oldPoints.Length - 1 && newPoints.Length > unchanged
            && IsSamePlaythrough(oldPoints[unchanged], newPoints[unchanged]);
        return isLastReplaced ? added.Skip(1).Prepend(CreateEntry(oldPoints[unchanged], newPoints[unchanged])) : null;

        static AppendedEntry CreateEntry(ChordHistoryDatapoint? before, ChordHistoryDatapoint point) => new(
            $"{point.songId}/{GetKey(point)}", before is { } old ? JsonRecord.ToJson(WithFinitePercentages(old)) : null,
            JsonRecord.ToJson(WithFinitePercentages(point)));
    }

    /// <summary>The number of the week by ISO 8601.</summary>
    public static int GetWeekOfYear(DateTime time) => ISOWeek.GetWeekOfYear(time);

    /// <summary>The latest results of the song that was played last, beginning with the newest.</summary>
    public readonly IEnumerable<ChordHistoryDatapoint> GetHistory(int length)
    {
        var points = HistoryDatapoints.ToList();
        return points.Count == 0 ? [] : points
            .Where(p => p.songId == points[^1].songId)
            .OrderByDescending(static p => p.timeStamp)
            .Distinct()
            .Take(length);
    }

    /// <summary>How often a chord was played in weeks with this number, whatever the year.</summary>
    public readonly int RepetitionsForChordWeek(string chord, int weekOfYear) => HistoryDatapoints
        .Where(p => GetWeekOfYear(p.timeStamp) == weekOfYear)
        .SelectMany(static p => (p.labels ?? []).Zip(p.repetitions ?? []))
        .Where(played => played.First == chord)
        .Sum(static played => played.Second);

    private static ChordHistoryDatapoint[] ReadResults(JsonNode songs) =>
    [
        .. songs.Items.SelectMany(static song => song.Members).SelectMany(Read)
            .OrderByDescending(static point => point.timeStamp),
    ];

    /// <summary>Appends the results of this run to the stored ones. Those that were saved before the stored ones were
    /// loaded would otherwise be there twice.</summary>
    private static IEnumerable<ChordHistoryDatapoint> Join(
        ChordHistoryDatapoint[] stored, IEnumerable<ChordHistoryDatapoint> played)
    {
        var keys = played.Select(static point => (point.songId, GetKey(point))).ToHashSet();
        if (keys.Count == 0)
            return stored;
        // Comparing times is fast, and only results of the last day can be there twice.
        var begin = played.Min(static point => point.timeStamp).AddDays(-1);
        return stored.Where(point => point.timeStamp < begin || !keys.Contains((point.songId, GetKey(point))))
            .Concat(played);
    }

    /// <summary>Whether two results belong to the same playthrough.</summary>
    private static bool IsSamePlaythrough(ChordHistoryDatapoint first, ChordHistoryDatapoint second) =>
        (first.songId, first.timeStamp) == (second.songId, second.timeStamp);

    private static string GetKey(ChordHistoryDatapoint point) => point.timeStamp.ToStandardizedString();

    /// <summary>Replaces percentages that aren't numbers, as for a chord that never had to be played. The cloud would
    /// refuse the whole history because of them.</summary>
    private static ChordHistoryDatapoint WithFinitePercentages(ChordHistoryDatapoint point) => point with
    {
        percentages = [.. (point.percentages ?? []).Select(static part => float.IsFinite(part) ? part : 0)],
    };

    /// <summary>Reads a result without reflection, which would take too long for the tens of thousands that a learner
    /// has after some years. Returns null if a member is missing.</summary>
    private static ChordHistoryDatapoint? ReadFast(JsonNode json)
    {
        var song = json["songId"];
        var labels = json["labels"];
        var repetitions = json["repetitions"];
        var total = json["totalChords"];
        var percentages = json["percentages"];
        JsonNode[] lists = [labels, repetitions, total, percentages];
        if (song.Kind != JsonKind.Text || lists.Any(static list => list.Kind != JsonKind.Array))
            return null;
        return new()
        {
            songId = song.AsText, labels = [.. labels.Items.Select(static chord => chord.AsText)],
            repetitions = [.. repetitions.Items.Select(static count => count.AsInt)],
            totalChords = [.. total.Items.Select(static count => count.AsInt)],
            percentages = [.. percentages.Items.Select(static share => share.AsFloat)],
        };
    }

    /// <summary>Reads a result, or returns nothing if it is damaged, so that the others aren't lost.</summary>
    private static IEnumerable<ChordHistoryDatapoint> Read(KeyValuePair<string, JsonNode> stored)
    {
        ChordHistoryDatapoint point;
        try
        {
            point = ReadFast(stored.Value) ?? JsonRecord.FromJson<ChordHistoryDatapoint>(stored.Value);
            point.timeStamp = stored.Key.ToStandardizedDateTime();
        }
        catch (FormatException error)
        {
            Log.Error($"A chord result of {stored.Key} can't be read: {error.Message}");
            yield break;
        }

        yield return point;
    }

    /// <summary>The results of earlier runs, which are loaded when they are first read.</summary>
    private sealed class StoredPoints(Func<JsonNode?> read)
    {
        private readonly Lock _lock = new();
        private volatile ChordHistoryDatapoint[]? _points;
        private volatile bool _hasFailed;

        public bool IsRead => _points is not null;

        /// <summary>Returns the results, or none if they can't be read.</summary>
        /// <param name="retry">Whether to try again after a failure, which may take long.</param>
        public ChordHistoryDatapoint[] Read(bool retry = false)
        {
            // The main thread mustn't wait for a retry on another thread.
            if (_hasFailed && !retry)
                return [];
            lock (_lock)
            {
                if (_points is null && (retry || !_hasFailed))
                {
                    _points = read() is { } json ? ReadResults(json) : null;
                    _hasFailed = _points is null;
                }

                return _points ?? [];
            }
        }
    }
}
