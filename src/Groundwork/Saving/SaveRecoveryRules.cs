namespace Groundwork;

/// <summary>
/// Determines what can be recovered from a damaged save. This base class suits types whose constructors have no parameters.
/// </summary>
public class SaveRecoveryRules<T>
    where T : class
{
    /// <summary>Creates replacements for unreadable parts whose constructors need parameters.</summary>
    public virtual Func<Type, object?>? ReplacementPartFactory => null;

    /// <summary>
    /// Repairs a copy that could be read completely. Returns false if it lacks important values and so counts as damaged.
    /// </summary>
    public virtual bool TryRepairFullyReadableSave(T? save) => true;

    /// <summary>Returns true if the readable part of a damaged copy is still better than the very first save.</summary>
    public virtual bool IsDamagedSaveUsable(T? save) => save != null;

    /// <summary>Returns the paths of values to take from an older copy if the newest one has no other damage.</summary>
    public virtual List<string> FindPathsOfMissingValues(T save) => [];
}
