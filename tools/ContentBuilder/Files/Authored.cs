using System.Text.Json;

namespace ContentBuilder.Files;

/// <summary>JSON that people write by hand: a mistake in it names the file.</summary>
internal static class Authored
{
    public static T Read<T>(string content, string path, Func<string, T> read)
    {
        try
        {
            return read(File.ReadAllText(Path.Combine(content, path)));
        }
        catch (JsonException error)
        {
            throw new FormatException($"{path}, line {error.LineNumber + 1}: {error.Message}", error);
        }
    }
}
