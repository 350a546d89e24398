namespace ContentBuilder.Documents;

/// <summary>Whoever writes a name that there isn't is told all that there are.</summary>
internal static class Known
{
    public static string Name(string what, IEnumerable<string> names, string name) => names.Contains(name)
        ? name : throw new FormatException($"There is no {what} '{name}'. There are {string.Join(", ", names)}.");
}
