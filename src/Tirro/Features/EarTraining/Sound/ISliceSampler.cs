namespace Tirro.EarTraining;

/// A recording that is cut into slices, each with a name. Workers may read it, several at once.
internal interface ISliceSampler
{
    string Name { get; }

    /// The slice alone, or none if there is no such slice.
    SoundClip? GetSliceAsAudioClip(string sliceName);

    /// The slice with so many samples of the recording around it.
    float[]? GetSliceAudioData(string sliceName, int excessStart, int excessEnd);

    /// So many slices in a row.
    float[]? GetSlicesRangeAudioData(string firstSlice, int nextSlicesCount, int excessStart, int excessEnd);

    int GetSliceLength(string sliceName);

    bool HasSlice(string sliceName);

    /// Makes the recording ready. The first time it may take a while, so workers do it before they read.
    void InitAudioData();
}

/// A part of a recording, in samples.
internal readonly record struct Slice(string Name, int Start, int Length);
