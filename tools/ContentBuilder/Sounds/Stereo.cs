namespace ContentBuilder.Sounds;

/// Two channels that instruments are put into, each at its place in the same room.
internal sealed class Stereo(double seconds)
{
    private const double Peak = 0.85;

    private readonly float[] _left = Track.Silence(seconds), _right = Track.Silence(seconds), _toRoom = Track.Silence(seconds);

    /// From the left (−1) to the right (1). The room's share is that of the echoes.
    public void Add(float[] sound, double loudness, double side = 0, double room = 0.15)
    {
        var gain = loudness / Track.Loudness(sound);
        _left.Add(sound, 0, gain * Math.Sqrt((1 - side) / 2));
        _right.Add(sound, 0, gain * Math.Sqrt((1 + side) / 2));
        _toRoom.Add(sound, 0, gain * room);
    }

    /// Both channels with the room. Peaks are rounded, so that the whole can be loud enough.
    public float[][] Finish()
    {
        var room = Room.Answer(_toRoom);
        _left.Add(room.Left, 0);
        _right.Add(room.Right, 0);
        foreach (var channel in new[] { _left, _right })
        {
            for (var i = 0; i < channel.Length; i++)
                channel[i] = (float)(Peak * Math.Tanh(channel[i] / Peak));
            channel.FadeOut(0.3);
        }

        return [_left, _right];
    }
}
