namespace RibbonRoom;

/// <summary>
/// Content that may be downloaded while the game runs. While it is not available, each new pack causes another attempt to read it.
/// </summary>
/// <param name="read">Reads the content. Returns null if it is not available.</param>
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
            // This property is read in every frame, so the disk is only accessed after a new pack has arrived.
            if (_content == null && _checkedPackRevision != Packs.ActiveFilesRevision)
            {
                var revision = Packs.ActiveFilesRevision;
                _content = read();
                _checkedPackRevision = revision;
            }
            return _content;
        }
    }
}
