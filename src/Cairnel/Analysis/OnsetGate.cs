namespace Cairnel.Analysis;

/// <summary>Decides whether a strum near the microphone sounds: it began a moment ago, and is much louder than other
/// sounds. A song that leaks from headphones has onsets too, but is hardly louder than the room.</summary>
internal sealed class OnsetGate(double hopSeconds)
{
    /// <summary>The level of strong playing near the microphone. The minimum power of a strum is this level times that
    /// of the background.</summary>
    private const double StrongLevel = 0.25;
    /// <summary>The minimum level that is assumed for the background. With a lower one, a song that leaks from
    /// headphones into a microphone with little gain would count as a soft strum.</summary>
    private const double MinNoiseLevel = 0.00002;

    /// <summary>The maximum level that is assumed for the background. Louder sounds can only come from an instrument or
    /// a voice.</summary>
    private const double MaxNoiseLevel = 0.005;

    /// <summary>The minimum ratio of a strum's power to the power right before it. What becomes louder by that much
    /// after a strum has faded isn't its strings, but a song.</summary>
    private const double AttackRatio = 3;
    /// <summary>The same ratio while the strings still ring, since they are still loud when sixteenths follow. With a
    /// larger one, fast and soft strums would soon be taken for a song.</summary>
    private const double RestrikeRatio = 2;
    /// <summary>The minimum ratio of a strum's power to that of a song.</summary>
    private const double SongRatio = 4;

    /// <summary>A sound that exceeds the softest strum by this ratio always counts as a strum.</summary>
    private const double CertainRatio = 9;

    /// <summary>A strum ends when its power falls to this ratio of the softest strum.</summary>
    private const double ReleaseRatio = 0.18;
    /// <summary>A strum also ends when its power falls to this ratio of the song's.</summary>
    private const double DrownedRatio = 1.5;

    /// <summary>The seconds for which the gate stays open after a strum. Later the strings fade, and a wrong one may
    /// remain.</summary>
    private const double MaxOpenSeconds = 0.45;

    /// <summary>The seconds after a strum until the gate opens. Before that, the rest of the previous strum may be as
    /// loud.</summary>
    private const double OpeningDelaySeconds = 0.1;

    /// <summary>The seconds within which a sound may still be the beginning of a strum, and isn't learned as a
    /// song.</summary>
    private const double MaxOnsetSeconds = 0.15;

    /// <summary>The seconds until a strum has mostly faded.</summary>
    private const double RingingSeconds = 0.6;

    /// <summary>The seconds until the background noise is known.</summary>
    private const double WarmUpSeconds = 1.6;

    /// <summary>The seconds in which the level of a song is learned. Short sounds, such as a strum that was too soft to
    /// count, must not raise it.</summary>
    private const double SongAttackSeconds = 0.03;
    /// <summary>The seconds in which the levels of songs and strums are forgotten.</summary>
    private const double DecaySeconds = 5;

    /// <summary>The part of a song's power that may remain after it was removed.</summary>
    private const double ResidualPart = 0.1;

    /// <summary>The part of its power that a strum may still have after it has stopped ringing. What is louder counts
    /// as a song. With a larger part, a faint song in a quiet room would count as strums.</summary>
    private const double FadedPart = 0.5;

    /// <summary>The seconds after which nothing rings any more, so that all sound is a song.</summary>
    private const double SilentSeconds = 3;

    /// <summary>The power of each hop in the last 0.4 seconds.</summary>
    private readonly double[] _recentPower = new double[(int)Math.Ceiling(0.4 / hopSeconds)];

    private readonly int _hopsJustBefore = (int)Math.Ceiling(0.06 / hopSeconds);
    private readonly int _onsetHops = (int)Math.Ceiling(MaxOnsetSeconds / hopSeconds);
    private int _nextIndex;
    private bool _isRinging;
    private double _seconds;
    private double _secondsSinceStrum = MaxOpenSeconds;
    private double _secondsSinceRinging;
    private double _noisePower;
    private double _songPower;

    /// <summary>The power of the loudest recent strum. What rings of it isn't a song.</summary>
    private double _strumPower;

    /// <summary>The lowest power since the latest strum.</summary>
    private double _fadedPower;

    /// <summary>Whether the latest strum may be part of the application's own song. A strum that was louder than the
    /// song can be, or that came before anything was known of the loudspeaker, counts as the learner's until it has
    /// faded.</summary>
    private bool _mayBeSong;

    public bool IsOpen { get; private set; }

    /// <summary>Whether the application's own song, or what is left of it, is so loud that firm strums may not
    /// count.</summary>
    public bool IsDrowned { get; private set; }

    /// <summary>The seconds since the latest strum.</summary>
    public double SecondsSinceStrum => _secondsSinceStrum;

    /// <summary>Whether a strum may still ring. It is true until the background is known.</summary>
    public bool MayRing => _seconds < WarmUpSeconds || _secondsSinceRinging < RingingSeconds;

    /// <summary>Processes the next hop.</summary>
    /// <param name="power">The power of the latest samples.</param>
    /// <param name="noisePower">The part of it between the tones.</param>
    /// <param name="isSongKnown">Whether the application's own song is heard and removed.</param>
    /// <param name="mayBeSong">Whether all sound may be that song, which isn't removed yet. A strum meanwhile is judged
    /// afterwards.</param>
    /// <param name="remainingSongPower">The power up to which the sound may be what is left of a song that was
    /// removed.</param>
    public void Process(
        double power, double noisePower, bool isSongKnown, bool mayBeSong, double remainingSongPower)
    {
        var minRatio = _isRinging ? RestrikeRatio : AttackRatio;
        var isStruck = power > minRatio * LowestPower(_hopsJustBefore);
        _recentPower[_nextIndex] = power;
        _nextIndex = (_nextIndex + 1) % _recentPower.Length;
        Learn(noisePower, isSongKnown);

        // The level of a soft strum depends on the microphone's gain, as the noise does.
        var minStrumPower = StrongLevel * Math.Clamp(Math.Sqrt(_noisePower), MinNoiseLevel, MaxNoiseLevel);
        var songPower = isSongKnown ? ResidualPart * _songPower : _songPower;
        var minOnsetPower = Math.Clamp(SongRatio * songPower, minStrumPower, CertainRatio * minStrumPower);
        IsDrowned = Math.Max(remainingSongPower, mayBeSong ? power : 0) > CertainRatio * minStrumPower;
        _strumPower -= _strumPower * hopSeconds / DecaySeconds;
        var isStrum = isStruck && power > Math.Max(minOnsetPower, remainingSongPower);
        _fadedPower = isStrum ? power : Math.Min(_fadedPower, power);
        if (isStrum)
        {
            _secondsSinceStrum = 0;
            _strumPower = Math.Max(_strumPower, power);
            _mayBeSong = mayBeSong;
        }
        else
        {
            _mayBeSong &= mayBeSong;
            if (!_mayBeSong || _secondsSinceStrum >= MaxOpenSeconds)
                _secondsSinceStrum += hopSeconds;
        }

        var releasePower = Math.Clamp(
            DrownedRatio * songPower, ReleaseRatio * minStrumPower, CertainRatio / SongRatio * minStrumPower);
        _isRinging = _secondsSinceStrum < MaxOpenSeconds
            && power > Math.Max(releasePower, remainingSongPower / 2)
            && (_isRinging || power < AttackRatio * _fadedPower);
        IsOpen = _isRinging && !_mayBeSong && (IsOpen || _secondsSinceStrum > OpeningDelaySeconds);
    }

    /// <summary>Forgets a strum that began a moment ago, since it was the application's own song after a
    /// dropout.</summary>
    public void ForgetOnset()
    {
        if (_secondsSinceStrum < MaxOnsetSeconds)
            _secondsSinceStrum = MaxOpenSeconds;
    }

    /// <summary>Learns the levels of the background, which is the quietest sound, and of a song, which is what lasts
    /// and isn't a strum. A song that is removed isn't learned, since its rest is as soft as a strum.</summary>
    private void Learn(double noisePower, bool isSongKnown)
    {
        noisePower = Math.Min(noisePower, LowestPower(_recentPower.Length));
        _seconds += hopSeconds;
        _noisePower = _seconds < 1 ? noisePower : Math.Min(_noisePower, noisePower);
        _secondsSinceRinging = _isRinging ? 0 : _secondsSinceRinging + hopSeconds;
        _songPower -= _songPower * hopSeconds / DecaySeconds;
        var power = PowerBefore(_onsetHops);
        var isNoStrum = _secondsSinceRinging > SilentSeconds
            || _secondsSinceRinging > MaxOnsetSeconds && power > FadedPart * _strumPower;
        if (!isSongKnown && _seconds > WarmUpSeconds && isNoStrum)
            _songPower += Math.Max(0, power - _songPower) * Math.Min(1, hopSeconds / SongAttackSeconds);
    }

    private double PowerBefore(int hops) =>
        _recentPower[(_nextIndex - hops + _recentPower.Length) % _recentPower.Length];

    private double LowestPower(int hops)
    {
        var lowest = double.MaxValue;
        for (var i = 1; i <= hops; i++)
            lowest = Math.Min(lowest, PowerBefore(i));
        return lowest;
    }
}
