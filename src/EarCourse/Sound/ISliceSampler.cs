namespace Tirro.EarTraining;

/// <summary>A recording that is divided into named slices. Several worker threads can read it at once.</summary>
internal interface ISliceSampler
{
    string Name { get; }

    /// <summary>Returns a slice, or null if there is none with this name.</summary>
    SoundClip? GetSliceAsAudioClip(string sliceName);

    /// <summary>Returns a slice with these numbers of samples before and after it; null if there is none with this
    /// name.</summary>
    float[]? GetSliceAudioData(string sliceName, int excessStart, int excessEnd);

    /// <summary>Returns <paramref name="nextSlicesCount"/> consecutive slices, the first included, with samples before
    /// and after them; null if the first doesn't exist.</summary>
    float[]? GetSlicesRangeAudioData(string firstSlice, int nextSlicesCount, int excessStart, int excessEnd);

    int GetSliceLength(string sliceName);

    bool HasSlice(string sliceName);

    /// <summary>Decodes the recording. That can take a while the first time, so workers call it before they
    /// read.</summary>
    void InitAudioData();
}

/// <summary>A part of a recording, in samples.</summary>
internal readonly record struct Slice(string Name, int Start, int Length);
