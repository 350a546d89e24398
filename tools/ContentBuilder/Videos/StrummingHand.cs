using ContentBuilder.Playing;

namespace ContentBuilder.Videos;

/// <summary>The scene with the strumming hand. It swings down and up without a pause, and passes the strings where the
/// pattern has no stroke.</summary>
internal sealed class StrummingHand(Film film, Ukulele ukulele) : IScene
{
    /// <summary>The seconds of a single stroke, of the return to where the next one begins, and of the pause
    /// there.</summary>
    private const double StrokeSeconds = 0.62, ReturnSeconds = 0.32, PauseSeconds = 0.4;

    /// <summary>How far the hand swings from the middle of the strings, and how far for a loud stroke.</summary>
    private const float Reach = 72, LoudReach = 90;

    /// <summary>The number of different pictures of each swing. It is the same at every tempo, so that many pictures
    /// are equal, and stored only once.</summary>
    private const int PicturesPerSwing = 12;

    /// <summary>The smallest movement of the hand that is shown, so that more pictures are equal.</summary>
    private const float MinMovement = 6;

    /// <summary>The part of a stroke after which its sign is shown. Before, the hand is still turning.</summary>
    private const double Turning = 0.25;

    /// <summary>How the strokes of a bar are counted if there are two for each beat.</summary>
    private const string HalfBeats = "1+2+3+4+";

    private Stroke[] _strokes = [];
    private string _counts = "", _next = "";
    private double _start, _end, _step = 1;

    /// <summary>1 if the first stroke goes up; 0 otherwise.</summary>
    private int _first;

    /// <summary>The index of the last stroke if the pattern was just played before, or −1.</summary>
    private int _former;

    private float _reach = Reach, _height = -Reach;
    private int _picked = -1;
    private bool _isSwinging, _isReturning;

    /// <summary>Whether to show the pattern above the strings.</summary>
    public bool ShowsPattern { get; init; } = true;

    public bool TellsOfMisses { get; init; }

    public Picture Now(double second)
    {
        var place = Math.Round((second - _start) / _step * PicturesPerSwing) / PicturesPerSwing;
        var current = !_isSwinging ? -1
            : place < Turning ? _former : Math.Min((int)Math.Floor(place - Turning), _strokes.Length - 1);
        if (_isSwinging)
            _height = HeightAt(Math.Clamp(place, 0, _strokes.Length) - 0.5 + _first);
        return new StrumPicture(ukulele.Names)
        {
            Ringing = ukulele.Ringing(second), Picked = _picked,
            // A loop goes with any chord, which the page shows.
            Chord = ShowsPattern ? ukulele.Chord : "",
            HandAt = MinMovement * MathF.Round(_height / MinMovement), Current = current, Counts = _counts,
            IsInAir = _isReturning || current >= 0 && !_strokes[current].IsHeard,
            IsFlat = !_isReturning && _height >= 0
                && _strokes.ElementAtOrDefault(current < 0 ? _strokes.Length - 1 : current).Sign == Stroke.Chuck,
            Strokes = string.Concat(_strokes.Select(static stroke => stroke.Letter)),
            ShowsPattern = ShowsPattern, Miss = TellsOfMisses ? "Miss" : "Swing past", NextChord = _next,
            Frets = ukulele.Frets is [var first, var next, var third, var last] ? (first, next, third, last) : default,
        };
    }

    /// <summary>Plays single strokes slowly. If they fill a bar, they are counted.</summary>
    public void Strum(Stroke[] strokes)
    {
        _reach = strokes[0].Strength > 1 ? LoudReach : Reach;
        Swing(strokes, StrokeSeconds, strokes.Length < 6 ? "" : HalfBeats[..strokes.Length], PauseSeconds);
    }

    public static double SecondsOf(Stroke[] strokes) => ReturnSeconds + PauseSeconds + strokes.Length * StrokeSeconds;

    /// <summary>Plays a pattern once for each chord. An empty name stands for the chord that is held already.</summary>
    public void Strum(Pattern pattern, double tempo, string[] chords, double before = 0.5)
    {
        _reach = Reach;
        var strokes = Stroke.Of(pattern);
        var step = pattern.Beats * 60 / tempo / strokes.Length;
        var counts = (strokes.Length == pattern.Beats ? "123456" : HalfBeats)[..strokes.Length];
        foreach (var (i, chord) in chords.Index())
        {
            if (chord.Length > 0)
                ukulele.Hold(chord);
            _next = chords.ElementAtOrDefault(i + 1) ?? "";
            Swing(strokes, step, counts, before);
            before = 0;
        }
    }

    /// <summary>Brushes slowly over the strings with one finger.</summary>
    public void Brush()
    {
        const float before = 0.3f;
        GoTo(-Reach);
        (_strokes, _picked) = ([], -1);
        var seconds = (float)ukulele.PluckAll(film.Second + before);
        film.Run(seconds, part =>
        {
            var @string = (part * seconds - before) / Ukulele.SecondsBetweenStrings;
            _height = Math.Clamp((@string - 1.5f) * StrumPicture.Gap, -Reach, Reach);
        });
    }

    /// <summary>Plucks a string with its own finger.</summary>
    public void Pick(int @string)
    {
        _isSwinging = false;
        _strokes = [];
        _height = 0;
        _picked = @string;
        ukulele.Pluck(@string, film.Second + 0.1);
        film.Run(0.75);
    }

    public void Rest()
    {
        (_isSwinging, _strokes, _height, _picked) = (false, [], -Reach, -1);
    }

    private float HeightAt(double way)
    {
        // It is fast at the strings and takes its time beyond them.
        var swing = Math.Sin(Math.PI * way);
        swing = 1.5 * swing - 0.5 * swing * swing * swing;
        return (float)(_reach * (1.5 * swing - 0.5 * swing * swing * swing));
    }

    private void Swing(Stroke[] strokes, double step, string counts, double before)
    {
        var heard = Array.FindIndex(strokes, static stroke => stroke.Sign is Stroke.Down or Stroke.Up);
        _first = heard >= 0 && strokes[heard].Sign == Stroke.Up != (heard % 2 == 1) ? 1 : 0;
        (_strokes, _counts, _picked) = (strokes, counts, -1);
        GoTo(_first == 1 ? _reach : -_reach);
        if (before > 0)
            film.Run(before);
        // Rounds follow each other without a gap, whatever the pace of the pictures.
        var isNext = before == 0 && Math.Abs(_end - film.Second) < 1.0 / Film.Pace;
        (_start, _former) = isNext ? (_end, strokes.Length - 1) : (film.Second, -1);
        (_step, _isSwinging) = (step, true);
        for (var i = 0; i < strokes.Length; i++)
        {
            if (strokes[i].IsHeard)
                ukulele.Strum(_start + (i + 0.5) * step, strokes[i].Kind, strokes[i].Strength, i % 3);
        }

        _end = _start + strokes.Length * step;
        film.RunUntil(_end);
        _isSwinging = false;
    }

    /// <summary>Moves the hand to where the next stroke begins.</summary>
    private void GoTo(float height)
    {
        _isSwinging = false;
        var from = _height;
        _isReturning = from * height < 0;
        if (Math.Abs(from - height) > 2)
            film.Run(ReturnSeconds, part => _height = from + (height - from) * part);
        (_height, _isReturning) = (height, false);
    }
}
