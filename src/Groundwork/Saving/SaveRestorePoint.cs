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
    private static readonly PerGame<ChangesInProgress> CurrentChanges = new(static () => new());

    private readonly List<(object Original, object Copy)> _copies = [];
    private readonly HashSet<object> _copiedObjects = new(ReferenceEqualityComparer.Instance);

    private SaveRestorePoint(object save) => CopyWithContents(save);

    public static SaveRestorePoint Create(object save) => new(save);

    /// <summary>Changes a save completely or not at all: if the change throws, all saved values are restored.</summary>
    public static T ChangeOrRestore<T>(object save, Func<T> change)
    {
        var changes = CurrentChanges.Value;
        var restorePoint = Create(save);
        int stepCountBefore = changes.StepsAfterChange.Count;
        changes.NestingDepth++;
        T result;
        try
        {
            result = change();
        }
        catch
        {
            restorePoint.Restore();
            changes.StepsAfterChange.RemoveRange(stepCountBefore, changes.StepsAfterChange.Count - stepCountBefore);
            throw;
        }
        finally
        {
            changes.NestingDepth--;
        }
        if (changes.NestingDepth == 0)
            changes.RunStepsAfterChange();
        return result;
    }

    /// <summary>
    /// Runs a step when the change of the save is complete. If the change is undone, the step is left out. Without a change in progress, it
    /// runs immediately. This is for steps that can't be undone, such as sending a report, and for values that are not part of the save.
    /// </summary>
    public static void RunAfterChange(Action step)
    {
        var changes = CurrentChanges.Value;
        if (changes.NestingDepth > 0)
            changes.StepsAfterChange.Add(step);
        else
            step();
    }

    /// <inheritdoc cref="ChangeOrRestore{T}"/>
    public static void ChangeOrRestore(object save, Action change) => ChangeOrRestore(save, () =>
        {
            change();
            return true;
        });

    /// <summary>
    /// Makes a change that must not be left out, such as granting a paid purchase. If a step throws, the change is undone and made again.
    /// This time, a step that throws is logged, and the next steps still run.
    /// </summary>
    /// <param name="change">Must run each of its steps with the method that it is given.</param>
    public static void ChangeDespiteErrors(object save, Action<Action<Action>> change)
    {
        try
        {
            ChangeOrRestore(save, () => change(static step => step()));
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("A change of the save is made again after an error", failure);
            change(static step => Log.RunAndLogErrors(step));
        }
    }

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

    private sealed class ChangesInProgress
    {
        /// <summary>A change can contain others. They are complete when the outermost one is.</summary>
        public int NestingDepth;

        public readonly List<Action> StepsAfterChange = [];

        public void RunStepsAfterChange()
        {
            Action[] steps = [.. StepsAfterChange];
            StepsAfterChange.Clear();
            foreach (var step in steps)
                Log.RunAndLogErrors(step);
        }
    }

    /// <param name="All">The saved fields of a type.</param>
    /// <param name="WithContents">Those whose values can change without an assignment to the field.</param>
    private sealed record SavedFields(FieldInfo[] All, FieldInfo[] WithContents);
}
