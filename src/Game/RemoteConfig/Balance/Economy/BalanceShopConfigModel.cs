namespace RibbonRoom;

/// <summary>Prices and contents of the store packages.</summary>
public class BalanceShopConfigModel : RemoteRecord<BalanceShopConfigModel>
{
    protected override string Resource => "default_shop_config";

    public bool NewShopActive;
    public bool DesignerAndStylistActive;
    public int OutOfEnergyPackDailyCap;
    public int OutOfEnergyPackLevel;
    public List<BalanceShopPackageModel> BalanceShopPackageList = [];
    public List<BalanceBundlePackageModel> BundlePackageList = [];
    public List<BalanceEnergyPopupPackageModel> EnergyPopupPackageList = [];
    public List<BalanceGemEnergyBundleModel> GemEnergyBundleList = [];
    public List<BalanceGemEnergyBoosterModel> GemEnergyBoosterList = [];
    public List<BalanceGemPackageModel> GemPackageList = [];
    public List<BalanceInventorySlotPackageModel> InventorySlotPackageList = [];
    public List<BalanceOutOfEnergyPackageModel> OutOfEnergyPackageList = [];
    public List<BalanceTieredPackageModel> TieredPackageList = [];
    public List<BalanceTieredPackageModel> BoardEventPackageList = [];

    /// <summary>A package's price and its names in the two stores. What an entry leaves out is the catalogue's.</summary>
    public class BalanceShopPackageModel
    {
        public int ID;
        public int? PriceCent;
        public string? SerializedAndroidPackageID;
        public string? SerializedIOSPackageID;
        public List<string>? NonConsumableAndroidIDList;
        public List<string>? NonConsumableAppleIDList;

        [JsonIgnore]
        public string? AndroidPackageID => SerializedAndroidPackageID is { Length: > 0 } name ? AndroidPrefix + name : null;

        [JsonIgnore]
        public string? IOSPackageID => SerializedIOSPackageID is { Length: > 0 } name ? IosPrefix + name : null;

        private static string AndroidPrefix => BuildConfig.Instance.GetShopPrefix(GeneralUtils.PlatformAndroid);
        private static string IosPrefix => BuildConfig.Instance.GetShopPrefix(GeneralUtils.PlatformIOS);

        public void SetBaseFields(int id, int? priceCent, string? androidPackageID, string? iosPackageID)
        {
            ID = id;
            PriceCent = priceCent;
            SerializedAndroidPackageID = RemoveShopPrefix(androidPackageID);
            SerializedIOSPackageID = RemoveShopPrefix(iosPackageID);
        }

        public string? RemoveShopPrefix(string? packageID)
        {
            if (string.IsNullOrEmpty(packageID))
                return packageID;
            foreach (var prefix in new[] { AndroidPrefix, IosPrefix })
                if (prefix != "" && packageID.StartsWith(prefix, StringComparison.OrdinalIgnoreCase))
                    return packageID[prefix.Length..];
            return packageID;
        }
    }

    /// <summary>Gems with items and boosters.</summary>
    public class BalanceBundlePackageModel : BalanceShopPackageModel
    {
        public int? GemAmount;
        public List<BundleItemExtra>? BundleItemsExtra;
        public List<BundleBoosterExtra>? BundleBoosterItemsExtra;
    }

    /// <summary>The offer inside the energy popup.</summary>
    public class BalanceEnergyPopupPackageModel : BalanceShopPackageModel
    {
        public int? EnergyAmount;
        public int? BoosterId;
        public int? BoosterCount;
    }

    /// <summary>Gems, energy and the same number of each booster.</summary>
    public class BalanceGemEnergyBundleModel : BalanceShopPackageModel
    {
        public int? GemAmount;
        public int? EnergyAmount;
        public int? BoosterCount;
    }

    /// <summary>Gems, energy and a count for each booster.</summary>
    public class BalanceGemEnergyBoosterModel : BalanceShopPackageModel
    {
        public int? GemAmount;
        public int? EnergyAmount;
        public List<int>? BoosterCountById;
    }

    /// <summary>A pack of gems.</summary>
    public class BalanceGemPackageModel : BalanceShopPackageModel
    {
        public int? GemAmount;
        public List<GameItemReward>? Items;
    }

    /// <summary>More room in the inventory.</summary>
    public class BalanceInventorySlotPackageModel : BalanceShopPackageModel
    {
        public int? SlotCount;
        public int? GemAmount;
        public int? EnergyAmount;
    }

    /// <summary>The pack offered when the energy runs out.</summary>
    public class BalanceOutOfEnergyPackageModel : BalanceShopPackageModel
    {
        public int? GemAmount;
        public int? EnergyAmount;
    }

    /// <summary>A daily bundle or a package of an offer.</summary>
    public class BalanceTieredPackageModel : BalanceShopPackageModel
    {
        public int? EventCurrency;
        public int? GemAmount;
        public int? EnergyAmount;
        public List<int>? BoosterCountById;
        public int? TierNo;
        public int? TierIndex;
        public List<BundleItemExtra>? BundleItemsExtra;

        public BalanceTieredPackageModel() { }

        /// <summary>The contents of an offer's package under the name and price of the store package it is sold as.</summary>
        public BalanceTieredPackageModel(SpecialOfferPackage offer, BalanceShopPackageModel basePackage)
        {
            SetBaseFields(basePackage.ID, basePackage.PriceCent, basePackage.AndroidPackageID, basePackage.IOSPackageID);
            EventCurrency = offer.Rewards.EventCurrency;
            GemAmount = offer.Rewards.GemAmount;
            EnergyAmount = offer.Rewards.EnergyAmount;
            BoosterCountById = [.. Enumerable.Range(0, 4).Select((offer.Rewards.BoosterCountById ?? []).ElementAtOrDefault)];
            BundleItemsExtra = offer.Rewards.BundleItemsExtra;
        }
    }
}

/// <summary>Board items inside a package.</summary>
public class BundleItemExtra
{
    public int LevelID;
    public int SetID;
    public int Amount = 1;

    /// <summary>For an amount that is drawn as the package is sold; until then nobody knows it.</summary>
    [JsonIgnore]
    public List<GameQuantityWeight>? Odds;
}

/// <summary>Boosters inside a package.</summary>
public class BundleBoosterExtra
{
    public int BoosterID;
    public int Amount = 1;
}
