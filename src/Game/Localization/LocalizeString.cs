namespace VevazAzovaz.Localization;

/// <summary>A key that turns into its text wherever a text is wanted.</summary>
public readonly struct LocalizeString(string key)
{
    public string Value => Localizer.Instance.GetLocalizedString(key);

    public static LocalizeString Get(string key) => new(key);

    public static implicit operator string(LocalizeString text) => text.Value;

    public static implicit operator LocalizeString(string key) => new(key);

    public override string ToString() => Value;
}
