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

    /// <summary>Adds a trigram for a key. If the key has it already, its weight grows.</summary>
    public void Add(T key, Trigram trigram, float weight)
    {
        _allKeys[key] = 1;
        if (!_index.TryGetValue(trigram, out var weights))
        {
            weights = [];
            _index.Add(trigram, weights);
        }

        weights[key] = weights.GetValueOrDefault(key) + weight;
    }

    /// <summary>Searches for a phrase and keywords. Without them returns everything.</summary>
    public IEnumerable<Result> Search(string? searchPhrase, IEnumerable<string>? keywords)
    {
        // One or two letters are searched as they are, anywhere in a text.
        var trigrams = searchPhrase?.Length is 1 or 2
            ? _index.Keys.Where(trigram => trigram.Contains(searchPhrase))
            : Trigram.FromString(searchPhrase);
        return Search(trigrams.Concat((keywords ?? []).Select(Trigram.FromKeyword)));
    }

    /// <summary>Returns the keys that have any of these trigrams, or all keys if no trigrams are given.</summary>
    public IEnumerable<Result> Search(IEnumerable<Trigram> trigrams)
    {
        OrderedDictionary<T, float> scores = [];
        var hasNoTrigrams = true;
        foreach (var trigram in trigrams)
        {
            hasNoTrigrams = false;
            if (_index.TryGetValue(trigram, out var weights))
            {
                foreach (var (key, weight) in weights)
                    scores[key] = scores.GetValueOrDefault(key) + weight;
            }
        }

        return (hasNoTrigrams ? _allKeys : scores).Select(static score => new Result(score.Key, score.Value));
    }
}
