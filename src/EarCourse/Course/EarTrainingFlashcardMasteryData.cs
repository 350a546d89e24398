using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>How well the learner knows a card. Only the differences from a new card are stored.</summary>
public record struct EarTrainingFlashcardMasteryData : IJsonSerializable
{
    public string? ID;

    /// <summary>The number of right answers since the last wrong one.</summary>
    public int Repetitions;

    /// <summary>The number of all answers.</summary>
    public int Views;

    /// <summary>Whether the latest answer was right.</summary>
    public bool Completed;

    public JsonNode Json
    {
        readonly get
        {
            var json = JsonNode.Object();
            if (!string.IsNullOrEmpty(ID))
                json["ID"] = ID;
            if (Repetitions > 0)
                json["Repetitions"] = Repetitions;
            if (Views > 0)
                json["Views"] = Views;
            if (Completed)
                json["Completed"] = true;
            return json;
        }
        set
        {
            ID = value["ID"].AsText is { Length: > 0 } id ? id : null;
            Repetitions = value["Repetitions"].AsInt;
            Views = value["Views"].AsInt;
            Completed = value["Completed"].AsBool;
        }
    }
}
