using System.Globalization;
using Backend;
using Orvo.Core.Extensions;

namespace Tirro.Model;

internal sealed partial class EventTable
{
    /// <summary>None where nothing is stored, or anything in another form than this version writes.</summary>
    public static INodeReader NewReader() => new Reader();

    private sealed class Reader : INodeReader
    {
        /// <summary>Stands before a number that names a node.</summary>
        private const char Mark = '§';

        private readonly List<Row[]> _blocks = [];

        /// <summary>Thousands of events are about the same few songs and lessons.</summary>
        private readonly HashSet<string>.AlternateLookup<ReadOnlySpan<char>> _ids =
            new HashSet<string>().GetAlternateLookup<ReadOnlySpan<char>>();
        private int _length;
        private long _number = -1;
        private ProgressionEvent _event;
        private bool _hasTime;
        private bool _isOther;

        public void Add(ReadOnlySpan<char> path, NodeValue value)
        {
            var end = path.IndexOf('/');
            if (_isOther || end < 2 || path[0] != Mark || path[1] == '0' || !long.TryParse(
                path[1..end], NumberStyles.None, CultureInfo.InvariantCulture, out var number))
            {
                _isOther = true;
                return;
            }

            if (number != _number)
            {
                Finish();
                _number = number;
            }

            switch (path[(end + 1)..])
            {
                case "id":
                    _event.id = Share(value.Text);
                    break;
                case "subtype":
                    _event.progressionSubtype =
                        Enum.TryParse(value.Text, out ProgressionSubtype subtype) ? subtype : default;
                    break;
                case "streakItem":
                    _event.streakItem = value.IsTrue;
                    break;
                case "timestamp":
                    _hasTime = DateTime.TryParseExact(
                        value.Text, Extensions.StandardizedDateTimeFormatString, CultureInfo.InvariantCulture,
                        DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var time);
                    _event.Timestamp = time;
                    break;
                default:
                    _isOther = true;
                    break;
            }
        }

        public object? End()
        {
            Finish();
            return _isOther || _length == 0 ? null
                : new EventTable(_blocks, _length, PersistentTrie<string, ProgressionEvent>.Empty());
        }

        private void Finish()
        {
            if (_number < 0)
                return;
            _isOther |= !_hasTime;
            if (_length % BlockLength == 0)
                _blocks.Add(new Row[BlockLength]);
            _blocks[^1][_length++ % BlockLength] = new(_number, _event);
            _event = new();
            _hasTime = false;
        }

        private string Share(ReadOnlySpan<char> id)
        {
            _ids.Add(id);
            return _ids.TryGetValue(id, out var same) ? same : id.ToString();
        }
    }
}
