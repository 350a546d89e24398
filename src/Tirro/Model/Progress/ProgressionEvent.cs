using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>Something that the learner did, such as playing a song.</summary>
public record struct ProgressionEvent() : IJsonSerializable
{
    /// <summary>The URL of the page on which it happened.</summary>
    public string id { get; set; } = "";
    public ProgressionSubtype progressionSubtype { get; set; }
    public DateTime Timestamp { get; set; }

    /// <summary>Whether it counts towards the daily goal and the streak.</summary>
    public bool streakItem { get; set; }

    public JsonNode Json
    {
        readonly get
        {
            var json = JsonNode.Object();
            json["id"] = id;
            json["subtype"] = progressionSubtype.ToString();
            json["streakItem"] = streakItem;
            json["timestamp"] = Timestamp.ToEventJson();
            return json;
        }
        set
        {
            id = value["id"].AsText;
            progressionSubtype =
                Enum.TryParse(value["subtype"].AsText, out ProgressionSubtype subtype) ? subtype : default;
            streakItem = value["streakItem"].AsBool;
            Timestamp = value["timestamp"].AsEventTime();
        }
    }
}
