/*
 * Carries one rating of a song to and from JSON through a single property, whose getter and setter
 * must keep the same three keys.
 */
using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>The stars that the learner gave to their own playing of a song.</summary>
public sealed record SongSelfAssessmentEvent : IJsonSerializable
{
    public string songId { get; set; } = "";
    public int starAmount { get; set; }
    public DateTime Timestamp { get; set; }

    public JsonNode Json
    {
        get
        {
            var json = JsonNode.Object();
            json["songId"] = songId;
            json["starAmount"] = starAmount;
            json["timestamp"] = Timestamp.ToEventJson();
            return json;
        }
        set
        {
            songId = value["songId"].AsText;
            starAmount = value["starAmount"].AsInt;
            // Comes back as UTC in whole seconds, so a reloaded time can differ slightly from the
            // one set; without a stored time it is the default date.
            Timestamp = value["timestamp"].AsEventTime();
        }
    }
}
