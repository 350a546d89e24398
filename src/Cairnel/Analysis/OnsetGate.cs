namespace Cairnel.Analysis;

/// <summary>Tells whether the instrument in front of the microphone sounds: it was struck a moment ago, and far louder
/// than whatever else is heard. A song that leaks out of headphones is struck too, but it is hardly louder than the
/// room.</summary>
internal sealed class OnsetGate(double hopSeconds)
{
    /// <summary>The level of strong playing near the microphone, and of the quietest room. With less than that, a song
    /// that leaks would be as far above the room as a soft strum into a microphone that is turned down.</summary>
    private const double Strong = 0.25, Quietest = 0.00002;

    /// <summary>Louder than that is no room, but somebody who already plays.</summary>
    private const double LoudestRoom = 0.005;

    /// <summary>By how much, in power, a stroke exceeds what was heard right before it, and all that isn't
    /// one.</summary>
    private const double Attack = 3, Above = 4;

    /// <summary>What exceeds the softest strum by this much is one, whatever else is heard.</summary>
    private const double Sure = 9;

    /// <summary>A strum rings on until it is so much weaker than the softest one, or hardly louder than the
    /// song.</summary>
    private const double Rest = 0.18, Drowned = 1.5;

    /// <summary>Seconds in which a strum tells what was played. Later the strings fade one by one, and a wrong one may
    /// be first.</summary>
    private const double Telling = 0.45;

    /// <summary>Seconds until a strum is heard, and not the rest of one that rang before it, in which the same string
    /// is always the first to fade.</summary>
    private const double Fresh = 0.1;

    /// <summary>Seconds until it is certain that a sound was no strum that had just begun.</summary>
    private const double Doubt = 0.15;

    /// <summary>Seconds until little is left of a strum that no longer tells what was played.</summary>
    private const double Ringing = 0.6;

    /// <summary>Seconds until there was a moment in which nothing was struck, so that the room is known, and what is no
    /// strum.</summary>
    private const double Acquainted = 1.6;

    /// <summary>Seconds in which a song is learned, and forgotten. What was louder only for a moment, as a strum is
    /// that was too soft to count, must not drown the next ones.</summary>
    private const double Learned = 0.03, Forgotten = 5;

    /// <summary>The part of a song's power that may be left once it is known and taken away.</summary>
    private const double Left = 0.1;

    /// <summary>The part of its power that a strum may still have when it no longer counts. What has more is a song
    /// that goes on. With a larger part, one that leaks into a quiet room would count.</summary>
    private const double Faded = 0.25;

    /// <summary>Seconds until nothing rings any more, so that whatever sounds is a song.</summary>
    private const double Silent = 3;

    private readonly double[] _latest = new double[(int)Math.Ceiling(0.4 / hopSeconds)];
    private readonly int _justBefore = (int)Math.Ceiling(0.06 / hopSeconds);
    private readonly int _certain = (int)Math.Ceiling(Doubt / hopSeconds);
    private int _next;
    private bool _rings;
    private double _age, _sinceStroke = Telling, _sinceRung;
    private double _room, _song;

    /// <summary>The power of the loudest strum of the last seconds. What rings of it while a soft one follows is no
    /// song.</summary>
    private double _stroke;

    public bool IsOpen { get; private set; }

    /// <summary>Seconds since the latest stroke, if there was one.</summary>
    public double SinceStroke => _sinceStroke;

    /// <summary>Whether a strum may still ring, or nobody can tell yet.</summary>
    public bool MayRing => _age < Acquainted || _sinceRung < Ringing;

    /// <param name="power">Of the last moment.</param>
    /// <param name="room">What of it lies between the tones.</param>
    /// <param name="isSongKnown">Whether the song that leaks is the application's, and is taken away.</param>
    public void Listen(double power, double room, bool isSongKnown)
    {
        var isStruck = power > Attack * Lowest(_justBefore);
        _latest[_next] = power;
        _next = (_next + 1) % _latest.Length;
        Learn(room, isSongKnown);

        // How loud a soft strum is depends on the microphone, and so does the noise: it is halfway to a strong one.
        var soft = Strong * Math.Clamp(Math.Sqrt(_room), Quietest, LoudestRoom);
        var song = isSongKnown ? Left * _song : _song;
        var needed = Math.Clamp(Above * song, soft, Sure * soft);
        _stroke -= _stroke * hopSeconds / Forgotten;
        if (isStruck && power > needed)
            (_sinceStroke, _stroke) = (0, Math.Max(_stroke, power));
        else
            _sinceStroke += hopSeconds;
        var rest = Math.Clamp(Drowned * song, Rest * soft, Sure / Above * soft);
        _rings = _sinceStroke < Telling && power > rest;
        IsOpen = _rings && (IsOpen || _sinceStroke > Fresh);
    }

    /// <summary>The room is the quietest that is heard, between strums or behind them; the song is what was none and
    /// lasts. Of a known song hardly more is left than of a soft strum, which would be learned in its place.</summary>
    private void Learn(double room, bool isSongKnown)
    {
        room = Math.Min(room, Lowest(_latest.Length));
        _age += hopSeconds;
        _room = _age < 1 ? room : Math.Min(_room, room);
        _sinceRung = _rings ? 0 : _sinceRung + hopSeconds;
        _song -= _song * hopSeconds / Forgotten;
        if (!isSongKnown && _age > Acquainted
            && (_sinceRung > Silent || _sinceRung > Doubt && Before(_certain) > Faded * _stroke))
            _song += Math.Max(0, Before(_certain) - _song) * Math.Min(1, hopSeconds / Learned);
    }

    private double Before(int hops) => _latest[(_next - hops + _latest.Length) % _latest.Length];

    private double Lowest(int hops)
    {
        var lowest = double.MaxValue;
        for (var i = 1; i <= hops; i++)
            lowest = Math.Min(lowest, Before(i));
        return lowest;
    }
}
