namespace Modules.Content.Search;

/// <summary>Compares words that may be misspelt.</summary>
internal static class Spelling
{
    /// <summary>With a mistake, a shorter word is too often another one, such as "snow" and "slow".</summary>
    private const int MinLetters = 5;

    /// <summary>From this many letters on, a word may have two mistakes.</summary>
    private const int MinLettersForTwoMistakes = 7;

    /// <summary>Returns the words of a text, without punctuation.</summary>
    public static string[] SplitIntoWords(string text) => string.Concat(
            text.Where(static c => char.IsLetterOrDigit(c) || char.IsWhiteSpace(c)).Select(char.ToLowerInvariant))
        .Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Returns whether a typed word is probably meant to be another one.</summary>
    public static bool IsSimilar(string typed, string word)
    {
        // A letter of the typed word may be missing.
        var maxMistakes = Math.Max(typed.Length, word.Length) < MinLetters ? 0
            : typed.Length < MinLettersForTwoMistakes ? 1 : 2;
        return Math.Abs(typed.Length - word.Length) <= maxMistakes && CountMistakes(typed, word) <= maxMistakes;
    }

    /// <summary>Returns how many letters are missing, added, wrong, or swapped with the next one.</summary>
    private static int CountMistakes(string typed, string word)
    {
        // The element at [i, j] belongs to the first i letters typed and the first j letters of the word.
        var mistakes = new int[typed.Length + 1, word.Length + 1];
        for (var i = 0; i <= typed.Length; i++)
        {
            for (var j = 0; j <= word.Length; j++)
            {
                if (i == 0 || j == 0)
                {
                    mistakes[i, j] = i + j;
                    continue;
                }

                var isWrong = typed[i - 1] != word[j - 1];
                mistakes[i, j] = Math.Min(
                    mistakes[i - 1, j - 1] + (isWrong ? 1 : 0),
                    Math.Min(mistakes[i - 1, j], mistakes[i, j - 1]) + 1);
                if (i > 1 && j > 1 && isWrong && typed[i - 1] == word[j - 2] && typed[i - 2] == word[j - 1])
                    mistakes[i, j] = Math.Min(mistakes[i, j], mistakes[i - 2, j - 2] + 1);
            }
        }

        return mistakes[typed.Length, word.Length];
    }
}
