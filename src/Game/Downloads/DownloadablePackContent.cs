namespace RibbonRoom;

/// <summary>
/// Content that may be downloaded while the game runs. While it is missing, the game tries to read it again after each new content pack.
/// </summary>
/// <param name="read">Returns null if the content is not available.</param>
public sealed class DownloadablePackContent<T>(Func<T?> read)
    where T : class
{
    private int _packRevisionAtLastRead = -1;
    private T? _content;

    public bool IsAvailable => Content != null;

    public T? Content
    {
        get
        {
            // This property is read in every frame, so the disk is only accessed after a new pack.
            if (_content == null && _packRevisionAtLastRead != ContentPacks.ActiveFilesRevision)
            {
                var revision = ContentPacks.ActiveFilesRevision;
                _content = read();
                _packRevisionAtLastRead = revision;
            }
            return _content;
        }
    }
}
