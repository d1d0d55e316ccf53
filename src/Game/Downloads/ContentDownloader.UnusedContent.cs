namespace RibbonRoom;

// What nobody needs any more leaves the disk.
public sealed partial class ContentDownloader
{
    private const int FirstRemovableCharacter = 5,
        KeptCharacterCount = 2;

    private bool _hasRemovedOldContent;

    /// <summary>Once in a run, by the remote configuration: ended events, and friends that were left behind. A visit brings them back.</summary>
    public void RemoveUnusedContent()
    {
        if (!Packs.HasHost || _hasRemovedOldContent)
            return;
        _hasRemovedOldContent = true;
        var config = RemoteFeatures.InactiveContent.Value;
        List<string> unusedLabels = [];
        if (config.Enabled)
            unusedLabels.AddRange(config.InactiveLabels);
        if (config.RemoveOldChars)
        {
            var lastRemovableCharacter = CurrentGame.Player!.Meta.MetaLevel - KeptCharacterCount;
            for (var character = FirstRemovableCharacter; character <= lastRemovableCharacter; character++)
                unusedLabels.Add(GetCharacterLabel(character));
        }
        foreach (var label in unusedLabels)
        {
            Packs.RemoveLabel(label);
            LogManager.Log("Addressable: Cache remove ended " + label);
        }
    }
}
