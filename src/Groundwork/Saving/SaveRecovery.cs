namespace Groundwork;

/// <summary>What may still be made of a damaged copy of a record; by itself, of one that needs no more than its own constructors.</summary>
public class SaveRecovery<T>
    where T : class
{
    /// <summary>
    /// Makes what holds the place of all that cannot be read, where the reader's constructor is not enough. Without it a text that is cut
    /// off is worth nothing.
    /// </summary>
    public virtual Func<Type, object?>? PartFactory => null;

    /// <summary>Tells a copy that is well-formed but lacks something, which then counts as damaged.</summary>
    public virtual bool IsComplete(T? record) => true;

    /// <summary>Tells whether a damaged copy, read without what cannot be read, still beats the very first save.</summary>
    public virtual bool IsUsable(T? record) => record != null;

    /// <summary>Tells what the newest copy lacks, if that is all that is wrong with it; the copy before it may know.</summary>
    public virtual List<string> FindMissingValues(T record) => [];
}
