/*
 * Turns the lines of a script into a Take. A Director is made for one script, and its three scenes
 * share one film, whose picture count is the clock, and one ukulele, whose state is both seen and
 * heard. Play reads the cues of a line in order, switches the film to the scene that a cue needs,
 * and lets that scene record itself. A looping script goes through Loop instead, which cuts one
 * round out of a longer recording. The sound is rendered from the ukulele after filming, when the
 * take is asked for it.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using ContentBuilder.Chords;
using ContentBuilder.Playing;

namespace ContentBuilder.Videos;

/// <summary>Films a script: plays the cues one after another, and shows each line long enough to be read.</summary>
internal sealed partial class Director
{
    private const double PauseSeconds = 0.5;

    /// <summary>
    /// The keys are "strum-" and the id in a cue, so "8-1@90" looks up "strum-8-1".
    /// </summary>
    private readonly IReadOnlyDictionary<string, Pattern> _patterns;
    private readonly Film _film;
    private readonly Ukulele _ukulele;
    private readonly FrettingHand _neck;
    private readonly StrummingHand _strum;
    private readonly Player _player;

    /// <summary>The scene before a strumming pattern. It returns with the next cue that isn't a pattern.</summary>
    private IScene? _sceneBeforePattern;

    private Director(Script script, IReadOnlyDictionary<string, Pattern> patterns)
    {
        _patterns = patterns;
        _ukulele = new(script.IsBaritone ? Tuning.All[^1] : Tuning.Standard);
        // The scenes need the film and the film needs a scene, so the scene is set last. Nothing
        // may be recorded before that.
        _film = new() { Scene = null! };
        _neck = new(_film, _ukulele, HighestFret(script) > 3 ? 62 : 74);
        _strum = new(_film, _ukulele) { ShowsPattern = !script.IsLoop, TellsOfMisses = script.TellsOfMisses };
        _player = new(_film, _ukulele);
        _film.Scene = _neck;
    }

    public static Take Film(Script script, IReadOnlyDictionary<string, Pattern> patterns)
    {
        Director director = new(script, patterns);
        // A loop is filmed from the last cue of its first line; other cues and lines are ignored.
        if (script.IsLoop)
            return director.Loop(script.Lines[0].Cues[^1]);
        List<(double Start, double End, string Text)> captions = [];
        foreach (var line in script.Lines)
        {
            // Both times of a caption come from the picture count, so they match the pictures
            // exactly. The end is taken before the pause, which therefore has no caption.
            var start = director._film.Second;
            try
            {
                director.Play(line);
            }
            catch (Exception error) when (error is KeyNotFoundException or IndexOutOfRangeException or FormatException)
            {
                // A mistyped cue shows up as a failed lookup or index deep inside a scene. Here
                // the script and the line are added, so that its author can find it.
                throw new FormatException($"The video {script.Id}, at \"{line}\": {error.Message}", error);
            }

            captions.Add((start, director._film.Second, line.Caption));
            director._film.Run(PauseSeconds);
        }

        // The sound is rendered when it is first read. By then the film is complete, so Second is
        // its whole length, including the last pause.
        return new(director._film.Pictures, captions, () => director._ukulele.Sound(director._film.Second));
    }

    /// <summary>Films a pattern as a loop, which begins with the first stroke. The pattern is played three times, and
    /// the loop cut from the middle, so that the strings still ring at its beginning.</summary>
    private Take Loop(string cue)
    {
        var match = PatternCue().Match(cue);
        var pattern = _patterns["strum-" + match.Groups["id"].Value];
        var tempo = double.Parse(match.Groups["tempo"].ValueSpan, CultureInfo.InvariantCulture);
        _film.Scene = _strum;
        _ukulele.Hold("C");
        _strum.Strum(pattern, tempo, ["", "", ""], before: 0);
        // With 4 beats at tempo 80 a round takes 3 s. With 8 strokes the cut starts half a stroke
        // into the second round, at 3 × (1 + 0.5 / 8) = 3.1875 s: 80 pictures are skipped and 75
        // taken. This relies on the strumming starting at second 0, hence no time before it.
        var round = pattern.Beats * 60 / tempo;
        var start = round * (1 + 0.5 / pattern.Strokes.Length);
        var pictures = _film.Pictures.Skip((int)Math.Round(start * Videos.Film.Pace))
            .Take((int)Math.Round(round * Videos.Film.Pace));
        // The sound is cut at the same start and for the same length as the pictures, but counted
        // in samples. If one cut changes, the other must too.
        return new([.. pictures], [], () => _ukulele.Sound(3 * round, isCut: true).AsSpan(
            (int)(start * Track.Rate), (int)(round * Track.Rate)).ToArray());
    }

    private void Play(Line line)
    {
        var start = _film.Second;
        for (var i = 0; i < line.Cues.Length; i++)
        {
            // Takes all patterns that follow one another from here, so that they are strummed
            // without a gap. The index then moves to the last of them, and the loop steps past it.
            Match[] patterns =
            [
                .. line.Cues.Skip(i).Select(static cue => PatternCue().Match(cue))
                    .TakeWhile(static match => match.Success),
            ];
            if (patterns.Length > 0)
            {
                Strum(patterns);
                i += patterns.Length - 1;
                continue;
            }

            (_film.Scene, _sceneBeforePattern) = (_sceneBeforePattern ?? _film.Scene, null);
            // Reached when the cue is no pattern, after the earlier scene is back. Strokes in a
            // row are also gathered and played together.
            Stroke[] strokes =
            [
                .. line.Cues.Skip(i).Select(Stroke.Read).TakeWhile(static s => s is not null).OfType<Stroke>(),
            ];
            if (strokes.Length > 0)
            {
                _film.Scene = _strum;
                i += strokes.Length - 1;
                // Whoever reads first sees them next time.
                do
                {
                    _strum.Strum(strokes);
                }
                // Strokes at the end of a line repeat while another whole round fits. If they take
                // 2 s in a line of 5 s, they play at 0 s and 2 s; a third round would end at 6 s,
                // so the rest of the time is filled below.
                while (i == line.Cues.Length - 1
                    && _film.Second + StrummingHand.SecondsOf(strokes) <= start + line.Seconds);
            }
            else if (line.Cues[i].StartsWith("peg", StringComparison.Ordinal))
            {
                // The string's name follows.
                _film.Scene = _player;
                // The string is the second character of the next cue. That cue isn't skipped, so
                // it is also played by itself afterwards. Without a next cue this throws, which
                // Film reports with the line.
                _player.Tune(_ukulele.Names.IndexOf(line.Cues[i + 1][1]), line.Cues[i][^1] == '+');
            }
            else if (!TryFinger(line.Cues[i]) && !TryRing(line.Cues[i]))
            {
                // Whatever no test above accepts ends here, so the order of the tests decides what
                // a cue means.
                Look(line.Cues[i]);
            }
        }

        // Fills the line up to its reading time, and adds nothing if the cues took longer.
        _film.RunUntil(start + line.Seconds);
        _neck.EndLine();
    }

    /// <summary>Films strumming patterns without a pause between them.</summary>
    private void Strum(Match[] patterns)
    {
        // Kept if it is already set: when patterns begin the next line too, the current scene is
        // the strumming hand, and the scene to return to would be lost.
        _sceneBeforePattern ??= _film.Scene;
        _film.Scene = _strum;
        foreach (var (i, match) in patterns.Index())
        {
            _strum.Strum(_patterns["strum-" + match.Groups["id"].Value],
                double.Parse(match.Groups["tempo"].ValueSpan, CultureInfo.InvariantCulture),
                match.Groups["chords"] is { Success: true } chords ? chords.Value.Split(',') : ["", ""],
                before: i == 0 ? 0.5 : 0);
        }

        // After the last stroke there is a moment to ring out. Then the fingers at the neck are
        // placed by what the ukulele holds now, since they weren't moved during the strumming.
        _film.Run(0.6);
        _neck.Follow();
    }

    /// <summary>
    /// Handles "1&gt;A2" (finger 1 presses string A at fret 2), "off1" and "stay1". Returns false
    /// without touching the scene if the cue has another form.
    /// </summary>
    private bool TryFinger(string cue)
    {
        if (FingerCue().Match(cue) is not { Success: true } match)
            return false;
        _film.Scene = _neck;
        var finger = match.Groups["finger"].Value[0] - '0';
        if (match.Groups["strings"] is { Success: true } strings)
            _neck.Press(finger, _ukulele.Place(strings.Value, match.Groups["fret"].Value[0] - '0'));
        else if (cue.StartsWith("off", StringComparison.Ordinal))
            _neck.Lift(finger);
        else
            _neck.Stay(finger);
        return true;
    }

    /// <summary>
    /// Handles "C~" (hold the chord, then pluck all strings), "~" (all strings) and "~A" (one
    /// string). The last two keep the scene: the strumming hand plays them if it is in view,
    /// otherwise the ukulele sounds without it.
    /// </summary>
    private bool TryRing(string cue)
    {
        if (cue[^1] == '~' && cue.Length > 1)
        {
            _film.Scene = _neck;
            _neck.Hold(cue[..^1]);
            _film.Run(0.4);
            _film.Run(_ukulele.PluckAll(_film.Second));
            return true;
        }

        if (cue[0] != '~')
            return false;
        if (cue.Length == 1 && _film.Scene == _strum)
        {
            _strum.Brush();
        }
        else if (cue.Length == 1)
        {
            _film.Run(_ukulele.PluckAll(_film.Second));
        }
        else if (_film.Scene == _strum)
        {
            _strum.Pick(_ukulele.Names.IndexOf(cue[1]));
        }
        else
        {
            _ukulele.Pluck(_ukulele.Names.IndexOf(cue[1]), _film.Second);
            _film.Run(0.75);
        }

        return true;
    }

    /// <summary>
    /// Handles cues that set up a view. The fixed words are tested first, since anything else
    /// counts as a chord: "F-C" shows a change, and "F" just the name.
    /// </summary>
    private void Look(string cue)
    {
        if (cue == "neck")
        {
            _film.Scene = _neck;
            _neck.Clear();
        }
        else if (cue == "hand")
        {
            _film.Scene = _strum;
            _strum.Rest();
        }
        else if (cue.StartsWith("uke:", StringComparison.Ordinal))
        {
            _film.Scene = _player;
            _player.Show(cue[4..]);
        }
        else
        {
            _film.Scene = _neck;
            if (cue.Split('-') is [var former, var chord])
                _neck.Change(former, chord);
            else
                _neck.Name(cue);
        }
    }

    /// <summary>Returns the highest fret of a script. If there are more than three, they are drawn closer, to leave
    /// space for the captions.</summary>
    private static int HighestFret(Script script) => script.Lines.SelectMany(static line => line.Cues)
        .Max(static cue => FingerCue().Match(cue).Groups["fret"] is { Success: true } fret ? fret.Value[0] - '0' : 0);

    /// <summary>
    /// "8-1@90:C,F" gives the id 8-1, the tempo 90 and the chords "C,F"; the chords may be missing.
    /// </summary>
    [GeneratedRegex(@"^(?<id>\d+-\d)@(?<tempo>\d+)(:(?<chords>.+))?$")]
    private static partial Regex PatternCue();

    /// <summary>
    /// Both alternatives fill the same group "finger". The groups "strings" and "fret" succeed for
    /// a press alone, which TryFinger and HighestFret rely on.
    /// </summary>
    [GeneratedRegex(@"^((?<finger>\d)>(?<strings>[A-G]+)(?<fret>\d)|(off|stay)(?<finger>\d))$")]
    private static partial Regex FingerCue();
}

/// <summary>A video before it is written to a file: its pictures, its captions, and its sound, which is only rendered
/// when it is read.</summary>
internal sealed class Take(
    IReadOnlyList<Picture> pictures, IReadOnlyList<(double Start, double End, string Text)> captions,
    Func<float[]> play)
{
    /// <summary>
    /// Runs the function once, at the first read, and keeps the result.
    /// </summary>
    private readonly Lazy<float[]> _sound = new(play);

    public IReadOnlyList<Picture> Pictures => pictures;

    public IReadOnlyList<(double Start, double End, string Text)> Captions => captions;

    public float[] Sound => _sound.Value;
}
