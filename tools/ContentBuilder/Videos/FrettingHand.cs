namespace ContentBuilder.Videos;

/// <summary>The scene with the hand at the neck, whose fingers move one after another.</summary>
internal sealed class FrettingHand(Film film, Ukulele ukulele, float fretHeight) : IScene
{
    private const double WaitingSeconds = 0.9, MovingSeconds = 0.5, LookingSeconds = 0.3;

    /// <summary>The additional time before the first finger of a line moves, since the learner is still
    /// reading.</summary>
    private const double ReadingSeconds = 0.8;

    /// <summary>How far a finger moves towards the fret bar if it is already in the right place.</summary>
    private const float MinMovement = 7;

    private readonly Finger[] _fingers = [default, Finger.Resting(1), Finger.Resting(2), Finger.Resting(3)];
    private (int Number, Finger Target, bool IsWaiting) _called;

    /// <summary>The previous chord while a change is shown; empty otherwise.</summary>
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

    /// <summary>Shows a change of chords. The fingers still hold the first one.</summary>
    public void Change(string former, string chord)
    {
        ukulele.Hold(former);
        (ukulele.Chord, _former) = (chord, former);
        Follow();
        foreach (var (finger, press) in ukulele.Shape(former).Except(ukulele.Shape(chord)))
            _fingers[finger] = _fingers[finger] with { IsLeaving = true };
    }

    /// <summary>Puts down all fingers of a chord at once.</summary>
    public void Hold(string chord)
    {
        ukulele.Hold(chord);
        _former = "";
        Follow();
    }

    /// <summary>Moves the fingers to where the strings are pressed down.</summary>
    public void Follow()
    {
        for (var i = 1; i < _fingers.Length; i++)
            _fingers[i] = ukulele.Presses[i] is { } press ? Finger.Pressing(i, press, fretHeight) : Finger.Resting(i);
    }

    public void Press(int finger, Press press)
    {
        var target = Finger.Pressing(finger, press, fretHeight);
        if (ukulele.Presses[finger] == press)
            target = target with { Tip = target.Tip with { Y = _fingers[finger].Tip.Y + MinMovement } };
        Move(finger, target, press);
    }

    public void Lift(int finger) => Move(finger, Finger.Resting(finger), null);

    public void Stay(int finger) => _fingers[finger] = _fingers[finger] with { Stays = _fingers[finger].IsDown };

    /// <summary>Removes the notes on the fingers, which apply to a single line.</summary>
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
        film.Run((press is null ? WaitingSeconds / 2 : WaitingSeconds) + (_isRead ? 0 : ReadingSeconds));
        _isRead = true;
        ukulele.Presses[finger] = null;
        _called = (finger, target, false);
        film.Run(MovingSeconds, part => _fingers[finger] = Finger.Between(before, target, part));
        _fingers[finger] = target;
        ukulele.Presses[finger] = press;
        film.Run(LookingSeconds);
        _called = default;
    }
}
