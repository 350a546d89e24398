namespace Cairnel;

/// <summary>A component that processes samples. All but the parameters runs on the analysis thread.</summary>
internal abstract class AudioComponent
{
    public virtual void Begin()
    {
    }

    public abstract void Process(ReadOnlySpan<float> samples);

    public virtual void End()
    {
    }

    public virtual float Get(int index) => 0;

    public virtual void Set(int index, float value)
    {
    }
}
