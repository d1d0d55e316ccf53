namespace RibbonRoom;

/// <summary>Deletes downloaded content that is no longer needed.</summary>
public sealed class UnusedContentRemover
{
    private const int FirstRemovableCharacterPack = 5,
        LatestCharacterPacksToKeep = 2;

    private bool _hasRemovedUnusedContent;

    /// <summary>
    /// Deletes the content of ended events and of earlier characters once per session, if the remote configuration allows it.
    /// </summary>
    public void RemoveUnusedContent()
    {
        if (!ContentPacks.HasDownloadHost || _hasRemovedUnusedContent)
            return;
        _hasRemovedUnusedContent = true;
        foreach (var label in GetUnusedContentPackLabels(RemoteFeatures.DeletableContent.Value))
        {
            ContentPacks.RemovePack(label);
            LogManager.Log("Addressable: Cache remove ended " + label);
        }
    }

    private static List<string> GetUnusedContentPackLabels(DeletableContentConfig config)
    {
        List<string> unusedLabels = [];
        if (config.Enabled)
            unusedLabels.AddRange(config.InactiveLabels);
        if (config.RemoveOldChars)
        {
            var lastRemovableCharacter = CurrentGame.Player!.Meta.MetaLevel - LatestCharacterPacksToKeep;
            for (var character = FirstRemovableCharacterPack; character <= lastRemovableCharacter; character++)
                unusedLabels.Add(CharacterContent.GetPackLabel(character));
        }
        return unusedLabels;
    }
}
