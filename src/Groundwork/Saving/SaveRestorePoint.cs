using System.Reflection;
using System.Runtime.CompilerServices;
using Newtonsoft.Json.Linq;

namespace Groundwork;

/// <summary>
/// Stores the saved values of an object and of everything in it, so that a change that was interrupted by an error can be undone. The
/// values are restored in the same objects, because other parts of the game refer to them.
/// </summary>
public sealed class SaveRestorePoint
{
    private static readonly Dictionary<Type, SavedFields> SavedFieldsByType = [];

    private readonly List<(object Original, object Copy)> _copies = [];
    private readonly HashSet<object> _copiedObjects = new(ReferenceEqualityComparer.Instance);

    private SaveRestorePoint(object save) => CopyWithContents(save);

    public static SaveRestorePoint Create(object save) => new(save);

    public void Restore()
    {
        foreach (var (original, copy) in _copies)
        {
            if (original is Array array)
                Array.Copy((Array)copy, array, array.Length);
            else
                foreach (var field in GetSavedFields(original.GetType()).All)
                    field.SetValue(original, field.GetValue(copy));
        }
    }

    private void CopyWithContents(object? value)
    {
        if (value == null || value is JToken or Delegate or Type || InMemorySaveCopier.IsCopiedByAssignment(value.GetType()))
            return;
        // The fields of a struct are copied together with the object that contains it.
        if (value is not ValueType)
        {
            if (!_copiedObjects.Add(value))
                return;
            _copies.Add((value, CloneShallow(value)));
        }
        if (value is Array array)
            CopyElements(array);
        else
            foreach (var field in GetSavedFields(value.GetType()).WithContents)
                CopyWithContents(field.GetValue(value));
    }

    private void CopyElements(Array array)
    {
        if (InMemorySaveCopier.IsCopiedByAssignment(array.GetType().GetElementType()!))
            return;
        foreach (var element in array)
            CopyWithContents(element);
    }

    private static SavedFields GetSavedFields(Type type)
    {
        if (SavedFieldsByType.TryGetValue(type, out var fields))
            return fields;
        FieldInfo[] all = [.. InMemorySaveCopier.GetSavedFields(type)];
        fields = new(all, Array.FindAll(all, field => !InMemorySaveCopier.IsCopiedByAssignment(field.FieldType)));
        SavedFieldsByType[type] = fields;
        return fields;
    }

    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = nameof(MemberwiseClone))]
    private static extern object CloneShallow(object source);

    /// <param name="All">The saved fields of a type.</param>
    /// <param name="WithContents">Those whose values can change without an assignment to the field.</param>
    private sealed record SavedFields(FieldInfo[] All, FieldInfo[] WithContents);
}
