namespace Backend;

/// <summary>Something that the cloud tells its devices, for a person, for the application or for both.</summary>
public sealed record CloudMessage(string? Title, string? Text, IReadOnlyDictionary<string, string> Data)
{
    /// <summary>The topic that it came by; none if it was sent to this device alone.</summary>
    public string? Topic { get; init; }

    /// <summary>No other message has it; none before it is sent.</summary>
    public string? Id { get; init; }

    internal static CloudMessage FromData(object? data)
    {
        CallData message = new(data);
        return new(message["title"] as string, message["text"] as string, TextMap.Parse(message.Text("data")))
        {
            Id = message["id"] as string,
        };
    }

    internal object ToData() => CallData.Of(("title", Title), ("text", Text), ("data", TextMap.ToJson(Data)));
}
