namespace RibbonRoom;

/// <summary>The packages in the shop that contain a season's passes.</summary>
public static class SeasonPassPackages
{
    extension(Season season)
    {
        /// <summary>The gold pass, or null if the player has a pass or can't buy one now.</summary>
        public ShopSeasonPassPackage? GoldPassForSale =>
            !season.HasSeasonEnded && IAPController.CanTakePayments && !season.SavedSeasonProgress.IsPaid
                ? season.GetPassPackage(SeasonPassType.GoldPass)
                : null;

        public ShopSeasonPassPackage? GetPassPackage(SeasonPassType type) =>
            IAPController.Instance?.IAPPackagesConfig.GetSeasonPassPackages().Find(package => package.Type == type);
    }
}
