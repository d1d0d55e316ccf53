namespace Workbench;

/// <summary>Finds what would be sold without a picture, a name or any contents.</summary>
internal static class ShopChecks
{
    [ContentCheck]
    private static IEnumerable<string> Catalogue()
    {
        var catalogue = CatalogueReader.Read(Assets.Text(CatalogueReader.File));
        var board = BoardDataLoader.LoadMainBoard();
        if (catalogue.FindFault() is { } fault)
            yield return $"{CatalogueReader.File}: {fault}";
        foreach (var package in catalogue.Packages)
        {
            string place = $"{CatalogueReader.File}: package {package.ID}";
            if (package.PriceCent <= 0)
                yield return $"{place} has no price";
            if (!Sprite.Exists(package.Image))
                yield return $"{place} has no picture '{package.Image}'";
            if (Texts.Find(package.Name) is null)
                yield return $"{place} has no name '{package.Name}'";
            if (catalogue.Packages.Count(other => other.SerializedAndroidPackageID == package.SerializedAndroidPackageID) > 1)
                yield return $"{place} shares its product with another";
            foreach (var item in package.Contents.Items.Where(item => board.GetBoardItemData(item.SetID, item.LevelID, true) is null))
                yield return $"{place} holds the unknown item {item.SetID}_{item.LevelID}";
        }

        var bundles = catalogue.GetSegmentedDailyBundlesAll();
        for (int tier = 1; tier <= DailyBundlesEntity.HighestTier; tier++)
        {
            foreach (int version in (int[])[1, 2])
            {
                if (bundles.Count(bundle => bundle.TierNo == tier && bundle.Version == version) < IAPController.DailyBundleCount)
                    yield return $"{CatalogueReader.File}: tier {tier}, version {version} has too few daily bundles";
            }
        }
    }
}
