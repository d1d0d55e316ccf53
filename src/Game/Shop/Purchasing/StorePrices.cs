namespace RibbonRoom;

/// <summary>The prices of packages in the payment store, in the player's currency.</summary>
public static class StorePrices
{
    extension(ShopPackage package)
    {
        /// <summary>Returns the store's current price. If there is none, returns its last known price or the price in the catalogue.</summary>
        public string GetPriceText()
        {
            string id = package.GetProductId();
            var controller = IAPController.Instance;
            var currentPrice = controller?.FindProduct(id)?.LocalPriceText;
            if (!string.IsNullOrWhiteSpace(currentPrice))
                return currentPrice;
            var savedPrice = controller?.PurchaseLedger.FindPriceInLocalCurrency(id);
            if (!string.IsNullOrEmpty(savedPrice))
                return savedPrice;
            return NumberAndDateFormatter.FormatPrice(package.GetPriceInCents());
        }

        /// <summary>Returns the store's price, or 0 if the store has not reported it yet.</summary>
        public decimal GetStorePrice() => IAPController.Instance?.FindProduct(package.GetProductId())?.Price ?? 0;

        /// <summary>Formats an amount of money in the same way as the store formats this package's price.</summary>
        public string GetPriceText(decimal amount) =>
            NumberAndDateFormatter.FormatPriceLikeExample(package.GetPriceText(), package.GetStorePrice(), amount);
    }
}
