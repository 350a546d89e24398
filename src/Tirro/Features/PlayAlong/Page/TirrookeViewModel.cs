using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>What the play-along page shows: the learner's own data, and the song that is open.</summary>
[GenerateCursors]
internal sealed record TirrookeViewModel(
    MySongData MySongs, TirrookeData TirrookeData, TuningType UkuleleTuning, ChordHistoryData ChordHistoryData,
    TirrookePlayerData PlayerData);
