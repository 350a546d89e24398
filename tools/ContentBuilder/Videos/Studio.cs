/*
 * Reads the strumming patterns, colours and lesson scripts once, in the constructor, then offers
 * the clips and lessons together as products to be made. A product holds a delegate, so filming
 * only starts when its content is asked for, and the picture file and the subtitles each film the
 * script anew. Both carry the same description of what they depend on.
 */
using ContentBuilder.Files;
using ContentBuilder.Playing;

namespace ContentBuilder.Videos;

/// <summary>Films all videos and writes their files.</summary>
internal sealed class Studio
{
    private readonly Dictionary<string, Pattern> _patterns;
    private readonly Palette _colours;
    private readonly Script[] _lessons;

    public Studio(string content)
    {
        _patterns = Authored.Read(content, "music/strumming.json", Pattern.ReadAll);
        _colours = new(File.ReadAllText(Path.Combine(content, "style", "tokens.json")));
        Script[] lessons = [.. Script.ReadAll(File.ReadAllText(Path.Combine(content, "path", "videos.txt")))];
        // The first lesson with "miss" in a caption and all later ones are marked; the order in
        // videos.txt therefore matters. The search is case-sensitive, and clips aren't marked
        // here.
        var misses = Array.FindIndex(lessons, static script =>
            script.Lines.Any(static line => line.Caption.Contains("miss", StringComparison.Ordinal)));
        _lessons = [.. lessons.Select((script, i) => script with { TellsOfMisses = i >= misses })];
        Cinema = new(_colours);
    }

    public Cinema Cinema { get; }

    public IEnumerable<Script> Scripts => _lessons.Concat(Clips.All);

    /// <summary>The files of all videos. Those with the most strumming come first, since they take longest.</summary>
    public IEnumerable<Product[]> Videos => Scripts.OrderByDescending(CountOfRounds).Select(script => new Product[]
    {
        new($"videos/{script.Id}.avi", () => Cinema.Video(Film(script))) { MadeFrom = WhatIsSeen(script) },
        new($"videos/{script.Id}.srt", () => Cinema.Subtitles(Film(script))) { MadeFrom = WhatIsSeen(script) },
    });

    public Take Film(Script script) => Director.Film(script, _patterns);

    /// <summary>
    /// A cue with '@' counts one more than its commas: "a@1,2,3" gives 3, and a cue without '@'
    /// gives nothing.
    /// </summary>
    private static int CountOfRounds(Script script) =>
        script.Lines.SelectMany(static line => line.Cues).Where(static cue => cue.Contains('@'))
            .Sum(static cue => cue.Split(',').Length);

    private string WhatIsSeen(Script script)
    {
        var text = script.ToString();
        // Only patterns that the script uses are listed, so a change to another one leaves this
        // text alone. The key "strum-x" is looked for as "x@".
        var patterns = _patterns
            .Where(pattern => text.Contains(pattern.Key["strum-".Length..] + "@", StringComparison.Ordinal))
            .Select(static pattern => $"{pattern.Key} {pattern.Value.Beats} {string.Join(' ', pattern.Value.Strokes)}");
        return $"{text}\n{string.Join('\n', patterns)}\n{_colours}";
    }
}
