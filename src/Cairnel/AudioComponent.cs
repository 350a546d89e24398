namespace Cairnel;

/// <summary>Something that listens. All but the parameters happens on the analysis thread.</summary>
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
