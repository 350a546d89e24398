namespace Tirro.EarTraining;

/// <summary>A recording that is cut into slices, each with a name. Workers may read it, several at once.</summary>
internal interface ISliceSampler
{
    string Name { get; }

    /// <summary>The slice alone, or none if there is no such slice.</summary>
    SoundClip? GetSliceAsAudioClip(string sliceName);

    /// <summary>The slice with so many samples of the recording around it.</summary>
    float[]? GetSliceAudioData(string sliceName, int excessStart, int excessEnd);

    /// <summary>So many slices in a row.</summary>
    float[]? GetSlicesRangeAudioData(string firstSlice, int nextSlicesCount, int excessStart, int excessEnd);

    int GetSliceLength(string sliceName);

    bool HasSlice(string sliceName);

    /// <summary>Makes the recording ready. The first time it may take a while, so workers do it before they
    /// read.</summary>
    void InitAudioData();
}

/// <summary>A part of a recording, in samples.</summary>
internal readonly record struct Slice(string Name, int Start, int Length);
