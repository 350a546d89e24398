namespace Orvo.Core;

/// <summary>Starts and stops a song, and changes where and how fast it is. A change may take a while, as with a
/// finger.</summary>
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
