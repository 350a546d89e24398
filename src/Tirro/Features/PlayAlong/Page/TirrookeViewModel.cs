using Modules.Audio.Tuner;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// What the page shows: the learner's own data, and the song that is open.
[GenerateCursors]
internal sealed record TirrookeViewModel(
    MySongData MySongs, TirrookeData TirrookeData, TuningType UkuleleTuning, ChordHistoryData ChordHistoryData,
    TirrookePlayerData PlayerData);
