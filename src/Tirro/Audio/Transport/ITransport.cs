namespace Orvo.Core;

/// <summary>Reports whether a song plays, and its position. Positions are in measures from the song's start, negative
/// during the count-in, and tempos in beats a minute.</summary>
public interface ITransport
{
    Action<float>? OnBeginCounting { get; set; }

    Action<float>? OnUpdateCounting { get; set; }

    Action<float>? OnEndCounting { get; set; }

    Action? OnWillBeginTransport { get; set; }

    /// <summary>Reserved for a start that is cancelled. Never called.</summary>
    Action? OnCancelBeginTransport { get; set; }

    Action? OnDidBeginTransport { get; set; }

    Action? OnWillEndTransport { get; set; }

    /// <summary>Reserved for an end that is cancelled. Never called.</summary>
    Action? OnCancelEndTransport { get; set; }

    Action? OnDidEndTransport { get; set; }

    Action<float>? OnBeginPosition { get; set; }

    Action<float>? OnUpdatePosition { get; set; }

    Action<float>? OnEndPosition { get; set; }

    Action<float>? OnBeginTempo { get; set; }

    Action<float>? OnUpdateTempo { get; set; }

    Action<float>? OnEndTempo { get; set; }

    Action<int>? OnChangeVersion { get; set; }

    /// <summary>Whether the song plays, or will as soon as it has loaded.</summary>
    bool Transporting { get; }

    /// <summary>Whether the count-in is running.</summary>
    bool Counting { get; }

    float Position { get; }

    float Duration { get; }

    float Tempo { get; }

    float Volume { get; set; }

    /// <summary>The version of the recording: a <see cref="SongStreamVersion"/> as a number.</summary>
    int Version { get; }

    bool IsLoading { get; }
}
