namespace RibbonRoom;

/// <summary>Content that may come in a pack while the game runs. Until then it is looked for anew whenever packs have brought something.</summary>
/// <param name="read">Answers nothing while it is not here.</param>
public sealed class PackContent<T>(Func<T?> read)
    where T : class
{
    private int _checkedPackRevision = -1;
    private T? _content;

    public bool IsAvailable => Value != null;

    public T? Value
    {
        get
        {
            // It is asked for in every frame, and the disk only when there may be something new.
            if (_content == null && _checkedPackRevision != Packs.Revision)
            {
                var revision = Packs.Revision;
                _content = read();
                _checkedPackRevision = revision;
            }
            return _content;
        }
    }
}
