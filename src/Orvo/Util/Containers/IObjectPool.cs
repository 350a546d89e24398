/*
 * A contract for taking out items, giving them back and clearing.
 */
namespace Orvo.Core.Container;

public interface IObjectPool<T>
{
    T Rent();
    void Return(T item);
    void Clear();
}
