using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>The learner's progress in one topic of ear training.</summary>
public record struct EarTrainingTopicProgressData : IJsonSerializable
{
    public string? Name;
    /// <summary>The share of the topic that the learner knows, from 0 to 1.</summary>
    public float Progress;
    public bool Unlocked;

    public JsonNode Json
    {
        readonly get
        {
            var json = JsonNode.Object();
            json["Name"] = Name ?? "";
            json["Progress"] = Progress;
            json["Unlocked"] = Unlocked;
            return json;
        }
        set
        {
            Name = value["Name"].AsText;
            Progress = value["Progress"].AsFloat;
            Unlocked = value["Unlocked"].AsBool;
        }
    }
}
