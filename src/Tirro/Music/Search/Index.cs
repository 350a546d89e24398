namespace Modules.Content.Search;

/// <summary>Finds keys, such as the ids of songs, by parts of the texts that were added for them. The index stores
/// these texts as trigrams, which are groups of three characters.</summary>
public class Index<T>
    where T : notnull
{
    private readonly OrderedDictionary<Trigram, OrderedDictionary<T, float>> _index = [];
    private readonly OrderedDictionary<T, float> _allKeys = [];

    /// <summary>A found key. Its weight grows with the number of trigrams that it shares with the search
    /// phrase.</summary>
    public readonly record struct Result(T Key, float Weight);

    /// <summary>Adds a text for a key. Returns the number of its trigrams.</summary>
    public int Add(T key, string? fullText, float weight)
    {
        var count = 0;
        foreach (var trigram in Trigram.FromString(fullText))
        {
            Add(key, trigram, weight);
            count++;
        }

        return count;
    }

    /// <summary>Adds a trigram for a key. If the key has it already, the larger weight counts, so that a title with
    /// "the" three times isn't found by each text with a "the".</summary>
    public void Add(T key, Trigram trigram, float weight)
    {
        _allKeys[key] = 1;
        if (!_index.TryGetValue(trigram, out var weights))
        {
            weights = [];
            _index.Add(trigram, weights);
        }

        weights[key] = Math.Max(weights.GetValueOrDefault(key), weight);
    }

    /// <summary>Searches for a phrase and keywords. Without them returns everything.</summary>
    public IEnumerable<Result> Search(string? searchPhrase, IEnumerable<string>? keywords)
    {
        Trigram[] keywordTrigrams = [.. (keywords ?? []).Select(Trigram.FromKeyword)];
        if (string.IsNullOrEmpty(searchPhrase) && keywordTrigrams.Length == 0)
            return GetResults(_allKeys);
        // One or two letters are searched as they are, anywhere in a text.
        var trigrams = searchPhrase?.Length is 1 or 2
            ? _index.Keys.Where(trigram => trigram.Contains(searchPhrase))
            : Trigram.FromString(searchPhrase);
        OrderedDictionary<T, float> scores = [];
        foreach (var trigram in trigrams.Concat(keywordTrigrams))
        {
            if (_index.TryGetValue(trigram, out var weights))
            {
                foreach (var (key, weight) in weights)
                    scores[key] = scores.GetValueOrDefault(key) + weight;
            }
        }

        return GetResults(scores);
    }

    private static IEnumerable<Result> GetResults(OrderedDictionary<T, float> scores) =>
        scores.Select(static score => new Result(score.Key, score.Value));
}
