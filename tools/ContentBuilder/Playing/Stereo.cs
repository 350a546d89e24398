namespace ContentBuilder.Playing;

/// <summary>Two channels that instruments are put into, each at its place in the same room.</summary>
internal sealed class Stereo(double seconds, Room room)
{
    /// <summary>In LUFS, of every song.</summary>
    private const double Wanted = -16;

    /// <summary>What lies between two samples, and what packing adds, goes beyond it.</summary>
    private const float Peak = 0.74f;

    /// <summary>Nothing plays below the first of these, in hertz, and from the second on warm strings need some
    /// help.</summary>
    private const double Rumble = 38, Air = 3200, AirGain = 1.8;

    private readonly float[] _left = Track.Silence(seconds), _right = Track.Silence(seconds),
        _toRoom = Track.Silence(seconds);

    public double Loudness => Playing.Loudness.Of(_left, _right);

    /// <summary>As they are without the room.</summary>
    public float[][] Channels => [_left, _right];

    /// <summary>From the left (−1) to the right (1). The room's share is that of the echoes.</summary>
    public void Add(float[] sound, double gain, double side, double room)
    {
        _left.Add(sound, 0, gain * Math.Sqrt((1 - side) / 2));
        _right.Add(sound, 0, gain * Math.Sqrt((1 + side) / 2));
        _toRoom.Add(sound, 0, gain * room);
    }

    public void Add(Stereo other)
    {
        _left.Add(other._left, 0);
        _right.Add(other._right, 0);
        _toRoom.Add(other._toRoom, 0);
    }

    /// <summary>Both channels with the room, as loud as every song, no louder than the peak.</summary>
    public float[][] Finish()
    {
        var (left, right) = room.Answer(_toRoom);
        _left.Add(left, 0);
        _right.Add(right, 0);
        foreach (var channel in new[] { _left, _right })
        {
            Filter.LowCut(Rumble, 0.54).Pass(channel, channel);
            Filter.LowCut(Rumble, 1.31).Pass(channel, channel);
            Filter.Shelf(Air, AirGain).Pass(channel, channel);
        }

        // Turning down the peaks takes some loudness away, so it is measured once more.
        for (var i = 0; i < 2; i++)
        {
            var gain = (float)Playing.Loudness.Gain(Wanted - Loudness);
            Limit(gain);
        }

        return [_left.FadeOut(0.3), _right.FadeOut(0.3)];
    }

    /// <summary>Turns both channels up by this, and down around their peaks. The gain goes straight from the border of
    /// one block to the next, and at a border it suits the louder of the two blocks: so it suits all between.</summary>
    private void Limit(float louder)
    {
        const int block = Track.Rate / 50;
        var wanted = new float[_left.Length / block + 1];
        for (var i = 0; i < wanted.Length; i++)
        {
            var loudest = Peak / louder;
            for (var at = i * block; at < Math.Min(_left.Length, (i + 1) * block); at++)
                loudest = Math.Max(loudest, Math.Max(Math.Abs(_left[at]), Math.Abs(_right[at])));
            wanted[i] = Peak / loudest;
        }

        for (var at = 0; at < _left.Length; at++)
        {
            var (i, share) = (at / block, (float)(at % block) / block);
            var from = Math.Min(wanted[i], wanted[Math.Max(0, i - 1)]);
            var to = Math.Min(wanted[i], wanted[Math.Min(wanted.Length - 1, i + 1)]);
            var gain = from + share * (to - from);
            _left[at] *= gain;
            _right[at] *= gain;
        }
    }
}
