namespace Groundwork;

/// <summary>
/// Determines what can be recovered from a damaged copy of a save. This base class suits types whose constructors have no parameters.
/// </summary>
public class SaveRecoveryRules<T>
    where T : class
{
    /// <summary>
    /// Creates replacements for unreadable parts whose constructors need parameters. Without this factory, a text that is cut off cannot be
    /// recovered.
    /// </summary>
    public virtual Func<Type, object?>? ReplacementFactoryForUnreadableParts => null;

    /// <summary>
    /// Repairs a copy that could be read completely. Returns false if important values are missing, so that the copy counts as damaged.
    /// </summary>
    public virtual bool TryRepairValuesOfReadableSave(T? save) => true;

    /// <summary>Returns true if the readable part of a damaged copy is still better than the very first save.</summary>
    public virtual bool IsDamagedSaveUsable(T? save) => save != null;

    /// <summary>Returns the paths of values to take from an older copy if the newest one has no other damage.</summary>
    public virtual List<string> FindPathsOfMissingValues(T save) => [];
}
