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
        var lastForgotten = config.RemoveOldChars ? CurrentGame.Player!.Meta.MetaLevel - KeptCharacterCount : 0;
        var characters = Enumerable.Range(FirstRemovableCharacter, Math.Max(0, lastForgotten - FirstRemovableCharacter + 1));
        foreach (var label in (config.Enabled ? config.InactiveLabels : []).Concat(characters.Select(GetCharacterLabel)))
        {
            Packs.RemoveLabel(label);
            LogManager.Log("Addressable: Cache remove ended " + label);
        }
    }
}
