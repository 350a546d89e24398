/*
 * Holds a filter's cutoff and sample rate, and calls UpdateCoeffs when either is set; subclasses
 * supply that calculation and the processing of single samples.
 */
namespace Spare;

/// <summary>The base of filters for signals.</summary>
public abstract class Filter
{
    private float _cutoff = 100;
    private float _sampleRate = 44100;

    /// <summary>The cutoff frequency in Hz.</summary>
    public virtual float Cutoff
    {
        get => _cutoff;
        set
        {
            // Stored first, since UpdateCoeffs may read it.
            _cutoff = value;
            UpdateCoeffs();
        }
    }

    public virtual float SampleRate
    {
        get => _sampleRate;
        set
        {
            _sampleRate = value;
            UpdateCoeffs();
        }
    }

    /// <summary>Resets the filter's state.</summary>
    public abstract void Reset();

    public abstract float Process(float sample);

    /// <summary>
    /// The output has to be at least as long as the input, or indexing it throws.
    /// </summary>
    public void Process(ReadOnlySpan<float> input, Span<float> output)
    {
        for (var i = 0; i < input.Length; i++)
            output[i] = Process(input[i]);
    }

    protected abstract void UpdateCoeffs();
}
