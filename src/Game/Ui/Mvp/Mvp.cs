namespace VevazAzovaz.Ui;

/// <summary>The data of a widget.</summary>
public interface IModel;

/// <summary>The visible part of a widget, with its buttons.</summary>
public interface IView
{
    void SubscribeButtons();

    void ReceiveUIAssets(AssetContainerBase assetContainer);
}

/// <summary>The logic of a widget, and the way in to it.</summary>
public interface IPresenter
{
    Node GetViewSceneObject();
}

/// <summary>The authored pictures and templates that a feature hands to its views.</summary>
public abstract class AssetContainerBase;
