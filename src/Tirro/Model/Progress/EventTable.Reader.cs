using System.Globalization;
using Backend;
using Orvo.Core.Extensions;

namespace Tirro.Model;

internal sealed partial class EventTable
{
    /// <summary>Creates a reader for the stored events. It returns null if there are none, or if another version has
    /// stored them in a different form.</summary>
    public static INodeReader NewReader() => new Reader();

    private sealed class Reader : INodeReader
    {
        /// <summary>The first character of a node whose name is a number.</summary>
        private const char DigitPrefix = '§';

        private readonly List<Row[]> _blocks = [];

        /// <summary>All ids read so far. Thousands of events have the same few, which are kept in memory
        /// once.</summary>
        private readonly HashSet<string>.AlternateLookup<ReadOnlySpan<char>> _ids =
            new HashSet<string>().GetAlternateLookup<ReadOnlySpan<char>>();
        private int _length;
        private long _eventNumber = -1;
        private ProgressionEvent _event;
        private bool _hasTime;
        private bool _isUnsupported;

        public void Add(ReadOnlySpan<char> path, NodeValue value)
        {
            var end = path.IndexOf('/');
            if (_isUnsupported || end < 0 || !TryParseNumber(path[..end], out var number))
            {
                _isUnsupported = true;
                return;
            }

            if (number != _eventNumber)
            {
                AddEvent();
                _eventNumber = number;
            }

            switch (path[(end + 1)..])
            {
                case "id":
                    _event.id = Intern(value.Text);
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
                    _isUnsupported = true;
                    break;
            }
        }

        public object? End()
        {
            AddEvent();
            return _isUnsupported || _length == 0 ? null
                : new EventTable(_blocks, _length, PersistentTrie<string, ProgressionEvent>.Empty());
        }

        /// <summary>Parses the name of an event's node, which is its number without leading zeros.</summary>
        private static bool TryParseNumber(ReadOnlySpan<char> name, out long number)
        {
            number = 0;
            return name.Length >= 2 && name[0] == DigitPrefix && name[1] != '0'
                && long.TryParse(name[1..], NumberStyles.None, CultureInfo.InvariantCulture, out number);
        }

        /// <summary>Adds the event that was read to the table.</summary>
        private void AddEvent()
        {
            if (_eventNumber < 0)
                return;
            _isUnsupported |= !_hasTime;
            if (_length % BlockLength == 0)
                _blocks.Add(new Row[BlockLength]);
            _blocks[^1][_length++ % BlockLength] = new(_eventNumber, _event);
            _event = new();
            _hasTime = false;
        }

        /// <summary>Returns the id as a text that all events with this id share.</summary>
        private string Intern(ReadOnlySpan<char> id)
        {
            _ids.Add(id);
            return _ids.TryGetValue(id, out var known) ? known : id.ToString();
        }
    }
}
