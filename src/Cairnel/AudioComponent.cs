namespace Cairnel;

/// <summary>A component that processes samples. Its parameters may be read and set on any thread; the other methods run
/// on the analysis thread.</summary>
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
