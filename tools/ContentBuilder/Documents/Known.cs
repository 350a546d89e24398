namespace ContentBuilder.Documents;

/// <summary>Checks names in content. The error for an unknown name lists the known ones.</summary>
internal static class Known
{
    public static string Name(string what, IEnumerable<string> names, string name) => names.Contains(name)
        ? name : throw new FormatException($"There is no {what} '{name}'. There are {string.Join(", ", names)}.");
}
