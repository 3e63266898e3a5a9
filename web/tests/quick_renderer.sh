#!/bin/bash
# Stands in for the render worker in tests: a picture of the demo account is ready after some seconds.
folder=${!#} content=$4
picture=$(sed 's/.*"picture":"\([^"]*\)".*/\1/' "$folder/order.json")
finished="$content/accounts/renders/cocina.jpg"
cp "$finished" "$folder/${picture%.*}_preview.jpg"
echo "progress 0.4 60"
sleep 10
cp "$finished" "$folder/$picture"
