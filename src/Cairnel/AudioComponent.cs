namespace Cairnel;

/// <summary>A component that processes samples. Its parameters may be read and set on any thread; the other methods run
/// on the analysis thread.</summary>
internal abstract class AudioComponent
{
    /// <summary>Called when the component is enabled, before its first samples.</summary>
    public virtual void Begin()
    {
    }

    public abstract void Process(ReadOnlySpan<float> samples);

    /// <summary>Called when the component is disabled.</summary>
    public virtual void End()
    {
    }

    /// <summary>Reads a parameter. Its index is one of <see cref="Parameter"/>.</summary>
    public virtual float Get(int index) => 0;

    /// <summary>Reads successive read-only parameters, all of the same analysis.</summary>
    public virtual void Get(int index, Span<float> values) => values.Clear();

    /// <summary>Sets a parameter. Those that can't be set are ignored.</summary>
    public virtual void Set(int index, float value)
    {
    }
}
