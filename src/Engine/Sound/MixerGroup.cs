namespace Engine;

/// <summary>A group of sources with a common volume.</summary>
public sealed class MixerGroup(string name)
{
    private volatile float _volume = 1;

    public string Name => name;

    public float Volume
    {
        get => _volume;
        set => _volume = Math.Max(0, value);
    }
}
