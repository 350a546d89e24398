namespace Orvo.Core;

/// <summary>Controls a song. Changes of position and tempo have a beginning and an end, as when a slider is
/// dragged.</summary>
public interface ITransportControl : ITransport
{
    new bool Transporting { get; set; }

    new bool Counting { get; set; }

    void BeginPositionChange();

    void UpdatePositionChange(float position);

    void EndPositionChange();

    void BeginTempoChange();

    void UpdateTempoChange(float tempo);

    void EndTempoChange();

    void ChangeVersion(SongStreamVersion version);
}
