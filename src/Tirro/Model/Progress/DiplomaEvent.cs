/*
 * Holds one claimed diploma and converts it to and from JSON through one property, whose getter
 * builds a new object and whose setter overwrites every field.
 */
using Orvo.Music.Instrument;
using Orvo.Persistence;

namespace Tirro.Model;

/// <summary>A diploma that the learner has claimed, with the name and the email address that they gave for
/// it.</summary>
public sealed record DiplomaEvent : IJsonSerializable
{
    public string diplomaId { get; set; } = "";
    public string diplomaName { get; set; } = "";
    public DateTime Date { get; set; }
    public string claimedUserName { get; set; } = "";
    public string claimedEmail { get; set; } = "";
    public TuningType tuningType { get; set; }

    public JsonNode Json
    {
        get
        {
            var json = JsonNode.Object();
            // The setter reads these same keys, so a key must change in both; the id goes under
            // "templateName".
            json["templateName"] = diplomaId;
            json["diplomaName"] = diplomaName;
            json["userName"] = claimedUserName;
            json["userEmail"] = claimedEmail;
            json["date"] = Date.ToEventJson();
            json["tuningType"] = tuningType.ToString();
            return json;
        }
        set
        {
            diplomaId = value["templateName"].AsText;
            diplomaName = value["diplomaName"].AsText;
            claimedUserName = value["userName"].AsText;
            claimedEmail = value["userEmail"].AsText;
            Date = value["date"].AsEventTime();
            // The tuning is stored by name, so a renamed enum member no longer matches older data.
            // Text that can't be parsed gives the default value, not an exception.
            tuningType = Enum.TryParse(value["tuningType"].AsText, out TuningType tuning) ? tuning : default;
        }
    }
}
