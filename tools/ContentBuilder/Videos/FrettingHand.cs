namespace ContentBuilder.Videos;

/// <summary>The hand at the neck, which puts its fingers down one after the other.</summary>
internal sealed class FrettingHand(Film film, Ukulele ukulele, float fretHeight) : IScene
{
    private const double Waiting = 0.9, Moving = 0.5, Looking = 0.3;

    /// <summary>The learner still reads when the first finger of a line is called.</summary>
    private const double Reading = 0.8;

    /// <summary>How far a finger moves that is already there: a hair towards the bar.</summary>
    private const float Hair = 7;

    private readonly Finger[] _fingers = [default, Finger.Resting(1), Finger.Resting(2), Finger.Resting(3)];
    private (int Number, Finger Target, bool IsWaiting) _called;

    /// <summary>The chord that this one follows.</summary>
    private string _former = "";

    private bool _isRead;

    public Picture Now(double second) => new NeckPicture(ukulele.Names, fretHeight)
    {
        Chord = ukulele.Chord, Former = _former, Ringing = ukulele.Ringing(second), Called = _called,
        Fingers = (_fingers[1], _fingers[2], _fingers[3]),
        Frets = ukulele.Frets is [var first, var next, var third, var last] ? (first, next, third, last) : default,
    };

    public void Clear()
    {
        Array.Clear(ukulele.Presses);
        (ukulele.Chord, _former) = ("", "");
        Follow();
    }

    public void Name(string chord) => (ukulele.Chord, _former) = (chord, "");

    /// <summary>The former chord is still held.</summary>
    public void Change(string former, string chord)
    {
        ukulele.Take(former);
        (ukulele.Chord, _former) = (chord, former);
        Follow();
        foreach (var (finger, press) in ukulele.Shape(former).Except(ukulele.Shape(chord)))
            _fingers[finger] = _fingers[finger] with { IsLeaving = true };
    }

    /// <summary>The whole chord at once.</summary>
    public void Take(string chord)
    {
        ukulele.Take(chord);
        _former = "";
        Follow();
    }

    /// <summary>The fingers are where the strings are pressed down.</summary>
    public void Follow()
    {
        for (var i = 1; i < _fingers.Length; i++)
            _fingers[i] = ukulele.Presses[i] is { } press ? Finger.Pressing(i, press, fretHeight) : Finger.Resting(i);
    }

    public void Press(int finger, Press press)
    {
        var target = Finger.Pressing(finger, press, fretHeight);
        if (ukulele.Presses[finger] == press)
            target = target with { Tip = target.Tip with { Y = _fingers[finger].Tip.Y + Hair } };
        Move(finger, target, press);
    }

    public void Lift(int finger) => Move(finger, Finger.Resting(finger), null);

    public void Stay(int finger) => _fingers[finger] = _fingers[finger] with { Stays = _fingers[finger].IsDown };

    /// <summary>What was said of the fingers holds for one line.</summary>
    public void EndLine()
    {
        _isRead = false;
        for (var i = 1; i < _fingers.Length; i++)
            _fingers[i] = _fingers[i] with { Stays = false };
    }

    private void Move(int finger, Finger target, Press? press)
    {
        var before = _fingers[finger];
        _called = (finger, target, true);
        film.Run((press is null ? Waiting / 2 : Waiting) + (_isRead ? 0 : Reading));
        _isRead = true;
        ukulele.Presses[finger] = null;
        _called = (finger, target, false);
        film.Run(Moving, part => _fingers[finger] = Finger.Between(before, target, part));
        _fingers[finger] = target;
        ukulele.Presses[finger] = press;
        film.Run(Looking);
        _called = default;
    }
}
