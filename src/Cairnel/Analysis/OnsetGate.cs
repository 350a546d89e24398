namespace Cairnel.Analysis;

/// <summary>Tells whether the instrument in front of the microphone sounds: it was struck a moment ago, and far louder
/// than whatever else is heard. A song that leaks out of headphones is struck too, but it is hardly louder than the
/// room.</summary>
internal sealed class OnsetGate(double hopSeconds)
{
    /// <summary>The level of strong playing near the microphone, and of the quietest room. With less than that, a song
    /// that leaks would be as far above the room as a soft strum into a microphone that is turned down.</summary>
    private const double StrongLevel = 0.25;
    private const double QuietestRoom = 0.00002;

    /// <summary>Louder than that is no room, but somebody who already plays.</summary>
    private const double LoudestRoom = 0.005;

    /// <summary>By how much, in power, a stroke exceeds what was heard right before it, and all that isn't
    /// one.</summary>
    private const double AttackRatio = 3;
    private const double SongRatio = 4;

    /// <summary>What exceeds the softest strum by this much is one, whatever else is heard.</summary>
    private const double SureRatio = 9;

    /// <summary>A strum rings on until it is so much weaker than the softest one, or hardly louder than the
    /// song.</summary>
    private const double ReleaseRatio = 0.18;
    private const double DrownedRatio = 1.5;

    /// <summary>Seconds in which a strum tells what was played. Later the strings fade one by one, and a wrong one may
    /// be first.</summary>
    private const double TellingSeconds = 0.45;

    /// <summary>Seconds until a strum is heard, and not the rest of one that rang before it, in which the same string
    /// is always the first to fade.</summary>
    private const double FreshSeconds = 0.1;

    /// <summary>Seconds until it is certain that a sound was no strum that had just begun.</summary>
    private const double DoubtSeconds = 0.15;

    /// <summary>Seconds until little is left of a strum that no longer tells what was played.</summary>
    private const double RingingSeconds = 0.6;

    /// <summary>Seconds until there was a moment in which nothing was struck, so that the room is known, and what is no
    /// strum.</summary>
    private const double WarmUpSeconds = 1.6;

    /// <summary>Seconds in which a song is learned, and forgotten. What was louder only for a moment, as a strum is
    /// that was too soft to count, must not drown the next ones.</summary>
    private const double SongAttackSeconds = 0.03;
    private const double DecaySeconds = 5;

    /// <summary>The part of a song's power that may be left once it is known and taken away.</summary>
    private const double ResidualPart = 0.1;

    /// <summary>The part of its power that a strum may still have when it no longer counts. What has more is a song
    /// that goes on. With a larger part, one that leaks into a quiet room would count.</summary>
    private const double FadedPart = 0.25;

    /// <summary>Seconds until nothing rings any more, so that whatever sounds is a song.</summary>
    private const double SilentSeconds = 3;

    private readonly double[] _recentPower = new double[(int)Math.Ceiling(0.4 / hopSeconds)];
    private readonly int _hopsJustBefore = (int)Math.Ceiling(0.06 / hopSeconds);
    private readonly int _hopsInDoubt = (int)Math.Ceiling(DoubtSeconds / hopSeconds);
    private int _next;
    private bool _isRinging;
    private double _seconds;
    private double _secondsSinceStroke = TellingSeconds;
    private double _secondsSinceRinging;
    private double _noisePower;
    private double _songPower;

    /// <summary>The power of the loudest strum of the last seconds. What rings of it while a soft one follows is no
    /// song.</summary>
    private double _strokePower;

    /// <summary>Whether the latest stroke may be one of the application's own song. One that was louder than that can
    /// be, or that came before anything was known of the loudspeaker, stays the learner's while it fades.</summary>
    private bool _mayBeSong;

    public bool IsOpen { get; private set; }

    /// <summary>Seconds since the latest stroke, if there was one.</summary>
    public double SecondsSinceStroke => _secondsSinceStroke;

    /// <summary>Whether a strum may still ring, or nobody can tell yet.</summary>
    public bool MayRing => _seconds < WarmUpSeconds || _secondsSinceRinging < RingingSeconds;

    /// <param name="power">Of the last moment.</param>
    /// <param name="room">What of it lies between the tones.</param>
    /// <param name="isSongKnown">Whether the song that leaks is the application's, and is taken away.</param>
    /// <param name="mayBeSong">Whether all that is heard may be that song, and is not taken away yet. A stroke that
    /// comes meanwhile tells what was played as soon as it is.</param>
    public void Process(double power, double room, bool isSongKnown, bool mayBeSong)
    {
        var isStruck = power > AttackRatio * LowestPower(_hopsJustBefore);
        _recentPower[_next] = power;
        _next = (_next + 1) % _recentPower.Length;
        Learn(room, isSongKnown);

        // How loud a soft strum is depends on the microphone, and so does the noise: it is halfway to a strong one.
        var soft = StrongLevel * Math.Clamp(Math.Sqrt(_noisePower), QuietestRoom, LoudestRoom);
        var song = isSongKnown ? ResidualPart * _songPower : _songPower;
        var needed = Math.Clamp(SongRatio * song, soft, SureRatio * soft);
        _strokePower -= _strokePower * hopSeconds / DecaySeconds;
        if (isStruck && power > needed)
        {
            _secondsSinceStroke = 0;
            _strokePower = Math.Max(_strokePower, power);
            _mayBeSong = mayBeSong;
        }
        else
        {
            _mayBeSong &= mayBeSong;
            if (!_mayBeSong || _secondsSinceStroke >= TellingSeconds)
                _secondsSinceStroke += hopSeconds;
        }

        var rest = Math.Clamp(DrownedRatio * song, ReleaseRatio * soft, SureRatio / SongRatio * soft);
        _isRinging = _secondsSinceStroke < TellingSeconds && power > rest;
        IsOpen = _isRinging && !_mayBeSong && (IsOpen || _secondsSinceStroke > FreshSeconds);
    }

    /// <summary>The room is the quietest that is heard, between strums or behind them; the song is what was none and
    /// lasts. Of a known song hardly more is left than of a soft strum, which would be learned in its place.</summary>
    private void Learn(double room, bool isSongKnown)
    {
        room = Math.Min(room, LowestPower(_recentPower.Length));
        _seconds += hopSeconds;
        _noisePower = _seconds < 1 ? room : Math.Min(_noisePower, room);
        _secondsSinceRinging = _isRinging ? 0 : _secondsSinceRinging + hopSeconds;
        _songPower -= _songPower * hopSeconds / DecaySeconds;
        var power = PowerBefore(_hopsInDoubt);
        var isNoStrum = _secondsSinceRinging > SilentSeconds
            || _secondsSinceRinging > DoubtSeconds && power > FadedPart * _strokePower;
        if (!isSongKnown && _seconds > WarmUpSeconds && isNoStrum)
            _songPower += Math.Max(0, power - _songPower) * Math.Min(1, hopSeconds / SongAttackSeconds);
    }

    private double PowerBefore(int hops) => _recentPower[(_next - hops + _recentPower.Length) % _recentPower.Length];

    private double LowestPower(int hops)
    {
        var lowest = double.MaxValue;
        for (var i = 1; i <= hops; i++)
            lowest = Math.Min(lowest, PowerBefore(i));
        return lowest;
    }
}
