/*
 * Walks a trie depth first with a stack of its own instead of recursion. _path has the nodes down
 * to the current level, _next the position in each, and _level is the top of the stack. MoveNext
 * goes down into subtrees, goes up when a node is used up, and stops at each pair, which it leaves
 * in Pair for Current to read.
 */
using System.Collections;
using System.Runtime.CompilerServices;

namespace Orvo.Core;

public sealed partial class PersistentTrie<TKey, TValue>
{
    /// <summary>Enumerates the slots in order, including their subtrees.</summary>
    private sealed class Enumerator : IEnumerator<KeyValuePair<TKey, TValue>>
    {
        /// <summary>
        /// 30 / 3 + 1 = 11: ten levels with slots, for the shifts 0 to 27, and one for a collision
        /// node.
        /// </summary>
        private const int MaxLevels = ShiftLimit / NodeShift + 1;

        private Path _path;
        private Indexes _next;
        private int _level;

        public Enumerator(PersistentTrie<TKey, TValue> root) => _path[0] = root;

        /// <summary>The nodes from the root to the current one.</summary>
        [InlineArray(MaxLevels)]
        private struct Path
        {
            private PersistentTrie<TKey, TValue> _root;
        }

        /// <summary>The next slot in each of these nodes.</summary>
        [InlineArray(MaxLevels)]
        private struct Indexes
        {
            private int _first;
        }

        public Pair? Pair { get; private set; }

        public KeyValuePair<TKey, TValue> Current => Pair is null ? default : Pair.Content;

        object IEnumerator.Current => Current;

        public bool MoveNext()
        {
            // Once the root is used up the level is -1 and stays there, so further calls return
            // false.
            while (_level >= 0)
            {
                var node = _path[_level];
                // Moves on before the slot is examined, so that the walk continues behind a
                // subtree when it comes back up.
                var index = _next[_level]++;
                if (node._collisions is { } pairs)
                {
                    if (index < pairs.Length)
                    {
                        Pair = pairs[index];
                        return true;
                    }

                    _level--;
                }
                else if (index >= NodeSize)
                {
                    _level--;
                }
                else if (node.HasSubtreeAt(index))
                {
                    _path[++_level] = node.GetSubtree(index);
                    // An earlier subtree at this level may have left its end position here.
                    _next[_level] = 0;
                }
                else if (node._nodes[index] is not null)
                {
                    Pair = node.GetPair(index);
                    return true;
                }
            }

            return false;
        }

        public void Reset() => throw new NotSupportedException();

        public void Dispose() { }
    }
}
